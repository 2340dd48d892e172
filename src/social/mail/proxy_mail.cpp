#include "social/mail/proxy_mail.h"

#include "protocol/request.h"

namespace social {

using base::Value;
using core::Request;
using namespace core::ConstMail;

namespace {

Value LettersWithout(const Value& delID) {
  constexpr int kMost = 70;
  return Value::Record({{"pageNum", 0}, {"pageIndex", kMost}, {"delID", delID}});
}

Value Conversations() {
  constexpr int kMost = 10;
  return Value::Record({{"num", kMost}});
}

}  // namespace

void ProxyMail::Send(Request type, const Value& form, core::Text notice, Answer answer,
                     const char* busy) {
  const auto take = [this, answer = std::move(answer)](const core::Reply& reply) {
    reply.done() ? answer(reply.data) : onLost();
  };
  game.Ask(type, form, take, {.busy = busy, .module = core::ModuleConfige::mail, .notice = notice});
}

void ProxyMail::getSystemMsg(const Value& delID) {
  Send(Request::MAIL_GETMSG, LettersWithout(delID), getMsgType, onLetters);
}

void ProxyMail::getChatMsg() {
  Send(Request::MAIL_CHATMSG, Conversations(), getChatMsgType, onConversations);
}

void ProxyMail::Renew() {
  AskQuietly(Request::MAIL_GETMSG, LettersWithout(kNone), onLetters);
  AskQuietly(Request::MAIL_CHATMSG, Conversations(), onConversations);
}

void ProxyMail::getChatWithOtherMsg(const Value& num, const Value& uid, Answer answer) {
  Send(Request::MAIL_CHATWITHOTHERMSG, Value::Record({{"num", num}, {"uid", uid}}),
       getChatWithOtherMsgType, std::move(answer));
}

void ProxyMail::sendMsgToUser(const Value& toUid, const Value& msg, const Value& title,
                              base::Callback<> lost) {
  const auto take = [lost = std::move(lost)](const core::Reply& reply) {
    if (!reply.done()) lost();
  };
  game.Ask(Request::MAIL_SENDCHATMSG,
           Value::Record({{"toUid", toUid}, {"msg", msg}, {"title", title}}), take,
           {.busy = kBusy});
}

void ProxyMail::getMsgProp(const Value& eid) {
  Send(Request::MAIL_GETMSGPROP, Value::Record({{"eid", eid.toInt64()}}),
       core::ConstMail::getMsgProp, onGifts, "领取道具...");
}

}  // namespace social
