#include "core/patterns/base_proxy.h"

namespace core {

using base::Value;

namespace {

// What a refusal has to say; "" when it is none, or when one of its acts says it.
std::string ErrorOf(const Value& reply) {
  const auto speaks = [](const Value& act) {
    return act.text().starts_with("msg") || act.text().starts_with("relogin");
  };
  const Value& error = reply["error"];
  if (reply["msg"].text() == "ok" || !error.toBool()) return "";
  return std::ranges::any_of(reply["act"].items(), speaks) ? "" : error.toText();
}

}  // namespace

int BaseProxy::Send(Request type, const Value& info, base::Callback<const Value&> answered,
                    AskOptions options) {
  const bool busy = options.tip.has_value();
  const int id = ServerInterface(
      type, info,
      {this,
       [this, busy, answered = std::move(answered)](const Value& raw, const net::Request&) {
         if (busy) HideLoadTip();
         answered(raw);
       }},
      {this,
       [this, busy, failed = std::move(options.failed)](const std::string&, const net::Request&) {
         if (busy) HideLoadTip();
         failed();
       }});
  if (busy && id > 0) ShowLoadTip(*options.tip, options.tipColour);
  return id;
}

int BaseProxy::Ask(Request type, const Value& info, base::Callback<const Value&> done,
                   AskOptions options) {
  const base::Callback<> failed = std::move(options.failed);
  options.failed = {this, [this, failed] {
                      if (!game.server.late()) AddMsg(game.configuration.text("base", "net_err"));
                      failed();
                    }};
  const auto answered = [this, done = std::move(done), failed](const Value& raw) {
    const Value reply = TakeReply(raw);
    reply.isNothing() ? failed() : done(reply);
  };
  return Send(type, info, {this, answered}, std::move(options));
}

int BaseProxy::Call(Request type, const Value& info, base::Callback<const Value&> done,
                    AskOptions options) {
  const auto answered = [done = std::move(done)](const Value& raw) { done(PhpParse(raw)); };
  return Send(type, info, answered, std::move(options));
}

Value BaseProxy::TakeReply(const Value& raw) {
  if (game.server.late()) return nullptr;
  const Value reply = PhpParse(raw);
  if (!reply.isRecord()) {
    AddMsg(game.configuration.text("base", "net_return_err"));
    return nullptr;
  }
  const bool isRefused = reply["msg"].text() != "ok" && !reply["error"].isNothing();
  const std::string error = ErrorOf(reply);  // carrying the acts out empties their list
  ReturnUpdata(reply["update"]);
  ReturnAct(reply["act"]);
  if (!error.empty()) AddMsg(error);
  return isRefused ? Value(nullptr) : reply;
}

}  // namespace core
