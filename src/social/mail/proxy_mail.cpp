#include "social/mail/proxy_mail.h"

#include "protocol/request.h"

namespace social {

using base::Value;
using core::Request;
using namespace core::ConstMail;

void ProxyMail::Send(Request type, const Value& info, core::Text notice, const char* tip) {
  const auto done = [this, notice](const Value& reply) {
    if (!reply.isRecord()) return AddMsg(game.configuration.text("base", "net_return_err"));
    ReturnUpdata(reply["update"]);
    ReturnAct(reply["act"]);
    if (!notice.empty()) DispatchEvent(core::ModuleConfige::mail, notice, reply["returndata"]);
  };
  const auto failed = [this] { AddMsg(game.configuration.text("base", "net_err")); };
  Call(type, info, {this, done}, {.tip = tip, .failed = {this, failed}});
}

void ProxyMail::getSystemMsg(const Value& delID) {
  constexpr int kMost = 70;
  Send(Request::MAIL_GETMSG,
       Value::Record({{"pageNum", 0}, {"pageIndex", kMost}, {"delID", delID}}), getMsgType);
}

void ProxyMail::getChatMsg() {
  constexpr int kMost = 10;
  Send(Request::MAIL_CHATMSG, Value::Record({{"num", kMost}}), getChatMsgType);
}

void ProxyMail::getChatWithOtherMsg(const Value& num, const Value& uid) {
  Send(Request::MAIL_CHATWITHOTHERMSG, Value::Record({{"num", num}, {"uid", uid}}),
       getChatWithOtherMsgType);
}

void ProxyMail::sendMsgToUser(const Value& toUid, const Value& msg, const Value& title) {
  Send(Request::MAIL_SENDCHATMSG, Value::Record({{"toUid", toUid}, {"msg", msg}, {"title", title}}),
       "");
}

void ProxyMail::getMsgProp(const Value& eid) {
  Send(Request::MAIL_GETMSGPROP, Value::Record({{"eid", eid.toInt()}}), core::ConstMail::getMsgProp,
       "领取道具...");
}

}  // namespace social
