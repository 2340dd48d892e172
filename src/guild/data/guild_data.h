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
  // The answer hears "returndata", which some servers leave out when there is nothing.
  void Fetch(core::Request request, const base::Value& form,
             const base::Callback<const base::Value&>& answer);
  void Miss(const std::string& text);
  std::string text(core::Text key) const { return game.configuration.text("gang", key); }

  base::Scope opening_;  // answers are heard until it is cleared
};

}  // namespace guild
