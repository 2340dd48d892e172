// chatroom_stream.h
// Brings what the server says into the log.
#pragma once

#include "social/chat/chat_room_record.h"
#include "social/chat/stream_event.h"

namespace social {

class ChatroomStream : public base::Dispatcher {
 public:
  ChatroomStream(Stream& stream, ChatRoomRecord& record) : stream_(stream), record_(record) {}

  void Init();  // at each sign-in
  void Release();

  // With whom the player speaks in private; "" before the first time.
  std::string talkTargetID, personTargetName;

 private:
  void OnRecieve(base::Event& event);

  Stream& stream_;
  ChatRoomRecord& record_;
  bool isWelcome_ = false;  // he has been told, and a lost connection changes nothing about it
};

}  // namespace social
