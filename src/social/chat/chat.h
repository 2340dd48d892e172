// chat.h
// What of the chat lives for the whole run: connection, log, lists, voices. Its screens come and
// go, and get it by reference.
#pragma once

#include "core/mvc/facade.h"
#include "social/chat/chat_room_record.h"
#include "social/chat/chat_speech.h"
#include "social/chat/chatroom_stream.h"
#include "social/chat/stream.h"
#include "social/chat/user_data.h"
#include "social/voice/sound_post_byte_manager.h"
#include "social/voice/sound_record_manager.h"

namespace shell {
class Shell;
struct ChatPlayer;
}  // namespace shell

namespace social {

class Chat : public base::Counted {
 public:
  explicit Chat(shell::Shell& shell);

  // Asks again for what did not arrive at the sign-in.
  void MakeUp();

  Stream stream;
  UserData users;
  ChatRoomRecord record;
  ChatroomStream adapter;
  ChatSpeech speech;
  std::string unsent;  // what stands in the input, also while its screen is away
  SoundRecordManager voices;
  SoundPostByteManager voicePost;

 private:
  void Start(const shell::ChatPlayer& player);
  void OnAct(core::NoticeEvent& event);
};

}  // namespace social
