// chat_speech.h
// What the player says is looked at before it leaves: is there somebody to hear it, does he say it
// too fast or twice, and are there words in it that nobody should read? What is wrong, the log
// tells.
//
//   const ChatSpeech::Said said = speech.SendMessage(input->text());
//   if (said.input) input->SetText(*said.input);
#pragma once

#include <optional>
#include <string>
#include <unordered_set>
#include <vector>

#include "base/time/clock.h"
#include "base/value/value.h"

namespace social {

class ChatRoomRecord;
class ChatroomStream;
class Stream;

class ChatSpeech {
 public:
  ChatSpeech(const base::Clock& clock, Stream& stream, ChatRoomRecord& record,
             const ChatroomStream& adapter);

  struct Said {
    bool sent = false;
    std::optional<std::string> input = {};  // what stands in the input now; nothing: as it was
  };
  // On the log's channel, to the adapter's target. `maxLength`: the rest is cut off.
  Said SendMessage(std::string text, int maxLength = -1);
  // Target, guild, interval and connection: may the player speak here now? For voices, whose target
  // was chosen earlier; the log tells why not.
  bool MaySpeak(int channel, const std::string& target);

  void Forget() { lastSpeakStr_.clear(); }  // whenever the screen opens or closes
  std::string userGroupID;                  // the player's guild; "": none

  // The list's element n has the words of n characters as its keys. They become stars.
  void SetFilterKeys(const base::Value& keys);
  std::string StringFilter(const std::string& text, int length = 0, bool recurse = true) const;

 private:
  std::string TargetOf(int channel) const;
  bool HasListener(int channel, const std::string& target);
  bool IsTime(int channel);
  bool IsRepeatSpeak(std::u16string_view said) const;

  const base::Clock& clock_;
  Stream& stream_;
  ChatRoomRecord& record_;
  const ChatroomStream& adapter_;
  std::vector<std::unordered_set<std::u16string>> filterKeys_;
  std::u16string lastSpeakStr_;
  std::optional<double> lastSendTime_;
};

}  // namespace social
