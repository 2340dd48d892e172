#include "heroes/grow/proxy_grow.h"

#include "protocol/request.h"

namespace heroes {

using base::Value;
using core::Request;

namespace {

// For who lacks something: where it is found.
constexpr struct {
  const char *hero, *awaken, *unlock;
} kHints[] = {
    {"role1", "喷漆罐在1-1，缆车票在1-2，缠手带在1-3，打赢了就可能拿到。",
     "阿灯也在找这只铃铛。打赢首领关可能捡到，接下来的活动里也有，留意一下吧！"},
    {"role2", "喷漆罐在1-1，缆车票在1-2，缠手带在1-3，打赢了就可能拿到。",
     "解锁要用的东西，实验室里种得出来。"},
};
constexpr const char* kLacks = "缺少";

}  // namespace

void ProxyGrow::RoleGrow(const std::string& key, const std::string& id) {
  Value body = Value::Record({{"roleid", key}});
  if (key.empty()) body.Set("id", id);
  Send(Request::ROLE_GROW, body, key, AWAKEN);
}

void ProxyGrow::RoleUnlock(const std::string& key) {
  Send(Request::ROLE_UNLOCK, Value::Record({{"roleid", key}}), key, UNLOCK);
}

void ProxyGrow::Send(Request request, const Value& form, const std::string& key, Step step) {
  const auto answered = [=, this](const core::Reply& reply) {
    if (reply.kind == core::Reply::Refused) Refuse(reply, key, step);
  };
  game.Ask(request, form, {this, answered}, {.busy = "", .speaks = core::Manner::Successes});
}

// Without an error it is a step that wants something: a hint follows, and the way home.
void ProxyGrow::Refuse(const core::Reply& reply, const std::string& key, Step step) {
  const std::string error = reply.whole["error"].textOr("");
  if (!error.empty()) return AddMsg(error);
  std::string info = reply.refusal;
  if (info.empty()) return AddMsg(game.configuration.text("base", "net_return_err"));
  for (const auto& hint : kHints) {
    if (key != hint.hero || info.find(kLacks) == info.npos) continue;
    info += std::string("\n") + (step == AWAKEN ? hint.awaken : hint.unlock);
  }
  const auto close = [this](const core::MsgAnswer&) { SetState(core::STATE_HOUSE); };
  AddMsg({.info = info, .callBackFun = {this, close}});
}

}  // namespace heroes
