// proxy_gang.h
// The guild's calls to the server: one row of a table for each, with what it is told, what the player
// reads of the answer, and which part of the own guild is another one after it.
#pragma once

#include "core/patterns/base_proxy.h"

namespace guild {

class ProxyGang : public core::BaseProxy {
 public:
  using BaseProxy::BaseProxy;

  // Nothing for a type that is none.
  void Ask(core::Text type, const base::Value& order);

 private:
  struct Wish;
  static const Wish kWishes[];

  void OnReply(const Wish& wish, const base::Value& reply);
  void TellSuccess(const Wish& wish, const base::Value& reply);
  // {type: 0 when nothing came back, returnData}
  void TellResult(const Wish& wish, int type, const base::Value& result = {});
  // The own guild has changed: its new record, if there is one, and which part of its screen shows it.
  void TellChange(core::Text view, const base::Value& record);
  std::string text(core::Text key) const { return game.configuration.text("gang", key); }
};

}  // namespace guild
