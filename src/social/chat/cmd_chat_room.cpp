/*
 * Carries out what a notice's body asks: leaving the chat, or following and blocking somebody
 * through ProxyChatRoom; a type it does not know does nothing.
 */
#include "social/chat/cmd_chat_room.h"

#include "social/chat/proxy_chat_room.h"
#include "social/room/chat_room.h"

namespace social {

using namespace core::ConstChatRoom;

void CmdChatRoom::execute(core::NoticeEvent& event) {
  const base::Value body = event.body;
  const std::string_view type = body["type"].text();
  const std::string uid = body["uid"].textOr("");
  // Closing returns before the proxy is fetched, since it needs none.
  if (type == cmdTypeClose) return ChatRoom::Leave(game);
  const auto proxy = GetProxy<ProxyChatRoom>();
  if (type == eventType_attention) proxy->Attention(uid, ProxyChatRoom::kAdd);
  if (type == eventType_attention_cancel) proxy->Attention(uid, ProxyChatRoom::kRemove);
  if (type == eventType_black) proxy->AskToBlock(uid, body["name"].textOr(""));
  if (type == eventType_black_cancel) proxy->BlackList(uid, ProxyChatRoom::kRemove);
}

}  // namespace social
