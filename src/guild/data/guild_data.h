// guild_data.h
// What the guild's screens ask for and keep while they are open, and cannot stand without.
#pragma once

#include "core/patterns/base_proxy.h"

namespace guild {

class GuildData : public core::BaseProxy {
 public:
  using BaseProxy::BaseProxy;

  base::Callback<> missed;  // it cannot be had, and the player has read so

 protected:
  // The answer hears every reply that can be read: after a refusal, and from servers that leave out
  // what is empty, there is nothing in it. Without one the guild is left.
  void Fetch(core::Request request, const base::Value& form,
             const base::Callback<const core::Reply&>& answer);
  void Miss(const std::string& text);
  std::string text(core::Text key) const { return game.configuration.text("gang", key); }

  base::Scope opening_;  // answers are heard until it is cleared
};

}  // namespace guild
