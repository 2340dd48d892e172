/*
 * Listens to the connection's events between Init and Release and sorts them by code. What players
 * say goes to the log's AppendRecord, a welcome or an offline target to its AppendText, and codes
 * not named in the switch are sent on as ChatroomEvent commands. The log does the refusing and
 * most of the escaping.
 */
#include "social/chat/chatroom_stream.h"

#include "base/text/text.h"
#include "social/chat/chat_markup.h"
#include "social/chat/stream.h"

namespace social {

using base::Value;

namespace {

constexpr char kWelcome[] = "<font color=\"#ff0000\" size=\"22\">欢迎进入聊天室</font><br>";
// Init and Release both go through this list, so whatever is listened to is also given up.
constexpr std::string_view kHeard[] = {StreamEvent::LOGINRESPONSE,   StreamEvent::WORLDCHANNEL,
                                       StreamEvent::GROUPCHANNEL,    StreamEvent::PERSONCHANNEL,
                                       StreamEvent::PERSONRESPONSE,  StreamEvent::WORLDCHANNELCMD,
                                       StreamEvent::GROUPCHANNELCMD, StreamEvent::PERSONCHANNELCMD};

}  // namespace

void ChatroomStream::Init() {
  // This comes before the listening, since AppendRecord refuses lines until the data is there.
  record_.InitData();
  isWelcome_ = false;
  for (const auto type : kHeard) stream_.Listen(type, {this, &ChatroomStream::OnRecieve});
}

void ChatroomStream::Release() {
  for (const auto type : kHeard) stream_.Unlisten(type, {this, &ChatroomStream::OnRecieve});
  record_.ReleaseData();
}

void ChatroomStream::OnRecieve(base::Event& heard) {
  const auto& event = static_cast<const StreamEvent&>(heard);
  const Value& data = event.data;
  const auto text = [&](const char* name) { return data[name].textOr(""); };
  constexpr std::size_t kLongestName = 50;  // no player has such a one
  const auto name = [&](const char* whose) {
    return base::Utf16(text(whose)).sub(0, kLongestName);
  };
  // The two top bytes of the package's number are the VIP levels of sender and target.
  const auto level = [&](int shift) {
    // A packageID of 0x05030007 gives 5 for the sender and 3 for the target. The byte is read as
    // signed, so 0xFF is -1.
    return int(static_cast<std::int8_t>(event.packageID >> shift));
  };
  constexpr int kSender = 24, kTarget = 16;

  switch (event.code) {
    case protocol::PACKAGECODE_LOGINR:
      // A login that is not accepted leaves isWelcome_ alone, as the exchange is reached only
      // after kAccepted.
      if (data.toInt() != protocol::kAccepted || std::exchange(isWelcome_, true)) break;
      record_.AppendText(kWelcome);
      break;
    case protocol::PACKAGECODE_WORLDC:
      record_.AppendRecord(text("msg"), ChatRoomRecord::MSGTYPE_WORLD, name("name"), text("uid"),
                           {.time = event.timestamp, .mLevel = level(kSender)});
      break;
    case protocol::PACKAGECODE_GROUPC:
      record_.AppendRecord(text("msg"), ChatRoomRecord::MSGTYPE_GROUP, name("name"), text("uid"),
                           {.time = event.timestamp});
      break;
    case protocol::PACKAGECODE_PERSONC:
      record_.AppendRecord(text("msg"), ChatRoomRecord::MSGTYPE_PERSON, name("sname"), text("suid"),
                           {.time = event.timestamp,
                            .mLevel = level(kSender),
                            .oLevel = level(kTarget),
                            .uid = text("tuid"),
                            .uname = name("tname")});
      break;
    case protocol::PACKAGECODE_PERSONR:
    case protocol::PACKAGECODE_PERSONCMDR:
      if (data.toInt() != protocol::kOffline) break;
      // The name is that of personTargetName at this moment, not one from the answer, and it is
      // escaped here because FillTemplate puts it in as it is.
      record_.AppendText(
          FillTemplate(record_.config().targetoffline, {{"name", EscapeSaid(personTargetName)}}));
      break;
    default: {  // a command
      ChatroomEvent command(ChatroomEvent::COMMAND, data);
      command.time = event.timestamp;
      Dispatch(command);
    }
  }
}

}  // namespace social
