#include "social/chat/cmd_chat_room.h"

#include "base/text/text.h"
#include "core/states/state_records.h"
#include "platform/draw2d/text/layout/markup.h"
#include "social/chat/proxy_chat_room.h"

namespace social {

using namespace core::ConstChatRoom;

void CmdChatRoom::execute(core::NoticeEvent& event) {
  const base::Value body = event.body;
  const std::string_view type = body["type"].text();
  const std::string uid = body["uid"].textOr("");
  if (type == cmdTypeClose) return Close();
  if (type == eventType_black) return AskToBlock(uid, body["name"].textOr(""));
  const auto proxy = GetProxy<ProxyChatRoom>(core::ModuleConfige::chatroom, proxyChatroom);
  if (!proxy) return;
  if (type == eventType_attention) proxy->Attention(uid, ProxyChatRoom::kAdd);
  if (type == eventType_attention_cancel) proxy->Attention(uid, ProxyChatRoom::kRemove);
  if (type == eventType_black_cancel) proxy->BlackList(uid, ProxyChatRoom::kRemove);
}

void CmdChatRoom::Close() {
  auto& state = GetStateItem<core::StateChatroom>();
  const base::Value call = std::exchange(state.closeOpen, nullptr);
  if (call.toBool()) return game.CallFun(call);
  const int back = std::exchange(state.closeToOpenModule, -1);
  SetState(back == -1 ? core::STATE_HOUSE : back);
}

void CmdChatRoom::AskToBlock(const std::string& uid, const std::string& name) {
  const auto block = [this, uid](const core::MsgAnswer& answer) {
    constexpr int kSure = 0;
    const auto proxy = GetProxy<ProxyChatRoom>(core::ModuleConfige::chatroom, proxyChatroom);
    if (proxy && answer.button == kSure) proxy->BlackList(uid, ProxyChatRoom::kAdd);
  };
  const std::string question = game.configuration.text("chatroom", "blackSureTip");
  AddMsg({.info = base::ReplaceFirst(question, "@name@", platform::draw2d::EscapeMarkup(name)),
          .callBackFun = {this, block}});
}

}  // namespace social
