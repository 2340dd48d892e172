#include "social/chat/proxy_chat_room.h"

#include "base/text/text.h"
#include "platform/draw2d/text/layout/markup.h"
#include "protocol/request.h"

namespace social {

using base::Value;
using core::Request;

void ProxyChatRoom::Attention(const std::string& uid, Act act) {
  game.Ask(Request::USER_ATTENTION, Value::Record({{"uid", uid}, {"act", int(act)}}), {},
           {.busy = "", .lost = ""});
}

void ProxyChatRoom::BlackList(const std::string& uid, Act act) {
  game.Ask(Request::USER_BLACKLIST, Value::Record({{"uid", uid}, {"act", int(act)}}), {},
           {.busy = "", .lost = ""});
}

void ProxyChatRoom::AskToBlock(const std::string& uid, const std::string& name) {
  const auto block = [this, uid](const core::MsgAnswer& answer) {
    constexpr int kSure = 0;
    if (answer.button == kSure) BlackList(uid, kAdd);
  };
  const std::string question = game.configuration.text("chatroom", "blackSureTip");
  AddMsg({.info = base::ReplaceFirst(question, "@name@", platform::draw2d::EscapeMarkup(name)),
          .btns = {{"确定", "取消"}},
          .callBackFun = {this, block}});
}

}  // namespace social
