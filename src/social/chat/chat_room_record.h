// chat_room_record.h
// The chat's log. It keeps what was said, by channel, as markup that is ready to be shown; while
// the chat's screen is closed, fresh lines go to the hub's ticker.
//
//   if (!record.view()) record.Build(MakeRef<MyView>(width, height, format));  // the screen opens
//   record.Init();
//   record.CheckRefresh(true);
//   …
//   record.sleep();  // and closes
//
// Nothing that the player sends is shown before the server brings it back.
#pragma once

#include <array>
#include <deque>
#include <string>

#include "core/game_manager.h"
#include "platform/draw2d/tree/container.h"
#include "protocol/chat.h"
#include "social/chat/chatroom_config.h"

namespace social {

class Stream;
class UserData;

// One line, the same in all channels that have it.
struct ChatLine : base::Counted {
  explicit ChatLine(std::string markup) : markup(std::move(markup)) {}

  const std::string markup;
  base::Ref<base::Counted> paragraph;  // what the view made of it, so that it is read once
};

// What shows the lines of one channel. A tapped link goes to `ChatRoomRecord::OnLink`.
class ChatLogView : public platform::draw2d::Container {
 public:
  // One more, below the others.
  virtual void Append(ChatLine& line) = 0;
  // These alone.
  virtual void Show(const std::deque<base::Ref<ChatLine>>& lines) = 0;
};

// Somebody's name was tapped, or a command came over the channels.
struct ChatroomEvent : base::Event {
  static constexpr std::string_view CLICKONE = "clicksomeone", COMMAND = "command";
  using Event::Event;

  std::string uid = {}, nickName = {}, msg = {};
  double time = 0;  // ms since 1970
};

class ChatRoomRecord : public base::Dispatcher {
 public:
  enum Channel {
    MSGTYPE_ALL,
    MSGTYPE_GAME,
    MSGTYPE_WORLD,
    MSGTYPE_GROUP,
    MSGTYPE_PERSON,
    kChannels
  };
  struct ChannelRow {
    std::string msgStr = {};     // how its lines are written
    double timeInterval = 6000;  // ms between two messages of the player
    int code = -1;               // in the connection's words
  };

  ChatRoomRecord(core::GameManager& game, Stream& stream, const UserData& users);

  // ---- For the screen
  void Build(const base::Ref<ChatLogView>& view) { view_ = view; }
  const base::Ref<ChatLogView>& view() const { return view_; }
  void Init();  // shows what comes from now on, and begins with the world's tab
  void sleep() { running_ = false; }
  void wakeup() { running_ = true; }
  // Keeps the lists short; what is shown is put together anew when `force` or a list was cut.
  void CheckRefresh(bool force = false);
  void SetRecordChannel(int channel);  // the world's shows all
  int recordType() const { return recordType_; }
  void ClearScreen();
  // What the log says itself, in every channel: markup. False, and lost, while there is no view.
  bool AppendText(const std::string& markup);
  // "event:UID|NAME" tells `ChatroomEvent::CLICKONE`; a voice is played, `icon` is its picture.
  void OnLink(std::string_view target, const base::Ref<platform::draw2d::Node>& icon);
  core::Slot<void(const std::string& voice, const base::Ref<platform::draw2d::Node>& icon)>
      playSound;

  // ---- What the player says; see chat_speech.h. False: there is no connection, and it is not
  // sent.
  bool SendMessageText(const std::string& text, int channel, const std::string& target = "");
  bool SendSoundMessage(const std::string& id, int channel, const std::string& target, double time);
  int inputType = MSGTYPE_WORLD;  // the channel on which he speaks

  // ---- What others say
  struct Param {
    double time = 0;                   // ms since 1970; 0: unknown
    int mLevel = 0, oLevel = 0;        // VIP levels of sender and target
    std::string uid = {}, uname = {};  // the target of a private line
  };
  // False when it was refused: nothing to say, no channel, somebody who is blocked.
  bool AppendRecord(const std::string& msg, int type, const std::string& uname,
                    const std::string& uid, const Param& param);

  // ---- The player who is in
  void InitData();
  void ReleaseData();
  void dispose();

  // What a channel has, oldest first.
  const std::deque<base::Ref<ChatLine>>& lines(int channel) const { return lists_.at(channel); }
  const ChatroomConfig& config() const { return config_; }
  std::array<ChannelRow, kChannels> MSGCHANNEL;
  // "[微笑]" for "face_smile".
  std::string GetIconDesc(std::string_view className) const;

 private:
  using Lines = std::deque<base::Ref<ChatLine>>;

  struct Said;
  std::string MarkupOf(const Said& said) const;
  void Add(const base::Ref<ChatLine>& line, int channel);
  bool Send(const protocol::ChatPayload& payload, int channel, const std::string& target);

  core::GameManager& game_;
  Stream& stream_;
  const UserData& users_;
  ChatroomConfig config_;
  bool hasData_ = false;
  bool running_ = false;
  int recordType_ = MSGTYPE_ALL;
  std::array<Lines, kChannels> lists_;
  base::Ref<ChatLogView> view_;
};

}  // namespace social
