// sound_post_byte_manager.h
// Brings a voice from its recording to the others: checks, fee, upload, and the message that names
// it. It goes on when the chat's screen has closed, so that nothing is paid for in vain.
#pragma once

#include "social/chat/chat_room_record.h"
#include "social/chat/chat_speech.h"
#include "social/voice/sound_record_manager.h"

namespace social {

class SoundPostByteManager : public base::Counted {
 public:
  SoundPostByteManager(core::GameManager& game, SoundRecordManager& voices, ChatSpeech& speech,
                       ChatRoomRecord& record)
      : game_(game), voices_(voices), speech_(speech), record_(record) {}

  // The last recording, `ms` long, to the channel and the target of a private one. Whatever is
  // missing is told before the fee is taken.
  void Send(int ms, int channel, const std::string& target);

  // Calls `stored` with the voice's id. Without it, nothing follows.
  void postSoundByte(const SoundRecordManager::Mp3& mp3, base::Callback<const std::string&> stored);

 private:
  core::GameManager& game_;
  SoundRecordManager& voices_;
  ChatSpeech& speech_;
  ChatRoomRecord& record_;
};

}  // namespace social
