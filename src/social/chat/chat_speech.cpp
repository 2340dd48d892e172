/*
 * Checks what the player says before the log sends it. SendMessage goes through emptiness,
 * listener, interval and repetition in turn, stops at the first that fails and lets the log say
 * why; then the text is filtered and sent. MaySpeak shares the listener and interval checks. The
 * last text and its time are kept only after a sending that worked, so a failed one can be tried
 * again at once.
 */
#include "social/chat/chat_speech.h"

#include "base/text/text.h"
#include "social/chat/chatroom_stream.h"
#include "social/chat/stream.h"

namespace social {

namespace {

std::string Notice(const char* text) {
  return "<font size=\"20\" color=\"#ff0000\">" + std::string(text) + "</font>";
}

}  // namespace

ChatSpeech::ChatSpeech(const base::Clock& clock, Stream& stream, ChatRoomRecord& record,
                       const ChatroomStream& adapter)
    : clock_(clock), stream_(stream), record_(record), adapter_(adapter) {}

ChatSpeech::Said ChatSpeech::SendMessage(std::string text, int maxLength) {
  if (maxLength >= 0) text = base::Utf16(text).sub(0, maxLength);
  std::u16string said = base::Utf16(text).units();
  // Spaces are dropped only for the checks, so "a b" after "ab" is a repeat; the text that is sent
  // keeps them.
  std::erase(said, u' ');
  if (said.empty()) {
    record_.AppendText(Notice("不能发送空消息"));
    return {.input = ""};
  }
  const int channel = record_.inputType;
  const std::string target = TargetOf(channel);
  if (!HasListener(channel, target) || !IsTime(channel)) return {.input = text};
  if (IsRepeatSpeak(said)) {
    record_.AppendText(record_.config().canotRepeat);
    return {};
  }
  if (!record_.SendMessageText(StringFilter(text), channel, target)) {
    record_.AppendText(record_.config().notConnected);
    return {.input = text};
  }
  lastSpeakStr_ = std::move(said);
  lastSendTime_ = clock_.now();
  return {.sent = true, .input = ""};
}

bool ChatSpeech::MaySpeak(int channel, const std::string& target) {
  if (!HasListener(channel, target) || !IsTime(channel)) return false;
  if (stream_.IsActive()) return true;
  stream_.Find();
  record_.AppendText(record_.config().notConnected);
  return false;
}

std::string ChatSpeech::TargetOf(int channel) const {
  return channel == ChatRoomRecord::MSGTYPE_PERSON ? adapter_.talkTargetID : "";
}

bool ChatSpeech::HasListener(int channel, const std::string& target) {
  const bool missesTarget = channel == ChatRoomRecord::MSGTYPE_PERSON && target.empty();
  const bool missesGuild = channel == ChatRoomRecord::MSGTYPE_GROUP && userGroupID.empty();
  if (missesTarget) record_.AppendText(record_.config().noTarget);
  if (missesGuild) record_.AppendText(record_.config().noGuild);
  return !missesTarget && !missesGuild;
}

bool ChatSpeech::IsTime(int channel) {
  const double interval = record_.MSGCHANNEL[channel].timeInterval;
  // One time serves all channels, while the interval is that of the channel asked for. With 6000,
  // a message sent at 10000 holds back the next until 16000, when it passes.
  if (!lastSendTime_ || clock_.now() - *lastSendTime_ >= interval) return true;
  record_.AppendText(base::ReplaceFirst(record_.config().speakTimeOut, "[time]",
                                        base::NumberToText(interval / 1000)));
  return false;
}

// Long texts that begin or end as the last one count as the same.
bool ChatSpeech::IsRepeatSpeak(std::u16string_view said) const {
  constexpr std::size_t kLong = 10;
  const std::u16string_view last = lastSpeakStr_;
  if (said.size() < kLong) return said == last;
  // For 10 units, the first 8 have to agree, or everything from index 2 on. The check of few is
  // needed because substr throws when it starts past the end.
  const std::size_t most = said.size() * 8 / 10, few = said.size() * 2 / 10;
  return said.substr(0, most) == last.substr(0, most) ||
         (few <= last.size() && said.substr(few) == last.substr(few));
}

// ---- Words that nobody should read

void ChatSpeech::SetFilterKeys(const base::Value& keys) {
  constexpr std::size_t kLongest = 100;  // characters of a word
  filterKeys_.clear();
  // Not by its size: one with gaps comes as a record by numbers.
  for (std::size_t length = 1; length < kLongest; ++length) {
    for (const auto& [word, listed] : keys[length].entries()) {
      if (!listed.toBool()) continue;
      // Lengths only rise here, so the list only grows, and its last index is the length of the
      // longest word.
      filterKeys_.resize(length + 1);
      filterKeys_[length].insert(base::Utf16(word).units());
    }
  }
}

std::string ChatSpeech::StringFilter(const std::string& text, int length, bool recurse) const {
  const int size = static_cast<int>(filterKeys_.size());
  // This is also the way out while no words are set, as both numbers are 0 then.
  if (length < 0 || length >= size) return text;
  std::u16string said = base::Utf16(text).units();
  // Longest first: with "abcd" and "bc" listed, "abcd" becomes four stars, where the short word
  // first would leave "a**d". Each star replaces one unit, so the length stays.
  if (length == 0) length = size - 1;
  do {
    const auto& words = filterKeys_[length];
    for (std::size_t at = 0; !words.empty() && at + length <= said.size();) {
      const bool isListed = words.contains(said.substr(at, length));
      if (isListed) said.replace(at, length, length, u'*');
      at += isListed ? length : 1;
    }
  } while (--length > 0 && recurse);
  return base::ToUtf8(said);
}

}  // namespace social
