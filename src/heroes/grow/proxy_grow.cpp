#include "heroes/grow/proxy_grow.h"

#include "base/text/text.h"
#include "core/names.h"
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

void ProxyGrow::Send(Request request, const Value& body, const std::string& key, Step step) {
  const auto failed = [this] {
    if (!game.server.late()) AddMsg(game.configuration.text("base", "net_err"));
  };
  const auto answered = [=, this](const Value& reply) {
    reply.isRecord() ? OnReply(reply, key, step) : failed();
  };
  Call(request, body, {this, answered}, {.tip = "", .failed = {this, failed}});
}

// A refusal speaks by its error, or by its first act: that one is shown here, with a hint.
void ProxyGrow::OnReply(const Value& reply, const std::string& key, Step step) {
  if (game.server.late()) return;
  const std::string error = reply["error"].textOr("");
  if (reply["msg"].text() != "ok" && !error.empty()) return AddMsg(error);
  Value acts = reply["act"];
  if (reply["msg"].text() == "err" && acts.size() > 0) {
    const std::string act = acts[0].textOr("");
    const auto parts = base::Split(act, "|");
    Refuse(parts.size() > 1 ? std::string(parts[1]) : "", key, step);
    acts.Remove("0");
  }
  ReturnUpdata(reply["update"]);
  ReturnAct(acts);
}

void ProxyGrow::Refuse(const std::string& text, const std::string& key, Step step) {
  std::string info = text.empty() ? game.configuration.text("base", "net_return_err") : text;
  for (const auto& hint : kHints) {
    if (key != hint.hero || text.find(kLacks) == text.npos) continue;
    info += std::string("\n") + (step == AWAKEN ? hint.awaken : hint.unlock);
  }
  const auto close = [this](const core::MsgAnswer&) {
    DispatchEvent(core::ModuleConfige::grow, core::ConstGrow::cmdGrow,
                  Value::Record({{"type", core::ConstGrow::cmdTypeClose}}));
  };
  AddMsg({.info = info, .callBackFun = {this, close}});
}

}  // namespace heroes
