#include "core/patterns/base_proxy.h"

namespace core {

using base::Value;

int BaseProxy::Ask(Request type, const Value& info, base::Callback<const Value&> done,
                   AskOptions options) {
  const bool busy = options.tip.has_value();
  const int id = ServerInterface(
      type, info,
      {this,
       [this, busy, done, failed = options.failed](const Value& raw, const net::Request&) {
         if (busy) HideLoadTip();
         const Value reply = TakeReply(raw);
         reply.isNothing() ? failed() : done(reply);
       }},
      {this, [this, busy, failed = options.failed](const std::string&, const net::Request&) {
         if (busy) HideLoadTip();
         AddMsg(game.configuration.text("base", "net_err"));
         failed();
       }});
  if (busy && id > 0) ShowLoadTip(*options.tip);
  return id;
}

Value BaseProxy::TakeReply(const Value& raw) {
  const Value reply = PhpParse(raw);
  if (!reply.isRecord()) {
    AddMsg(game.configuration.text("base", "net_return_err"));
    return nullptr;
  }
  if (reply["msg"].text() != "ok" && !reply["error"].isNothing()) {
    AddMsg(reply["error"].toText());
    return nullptr;
  }
  ReturnUpdata(reply["update"]);
  ReturnAct(reply["act"]);
  return reply;
}

}  // namespace core
