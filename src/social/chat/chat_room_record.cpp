/*
 * Turns what is said into finished markup lines, files them by channel and hands them to the view
 * or, while the screen is closed, to the hub. AppendRecord refuses, escapes and fills in the
 * channel's template; AppendText takes markup as it is. Both go through Add and then CheckRefresh,
 * which cuts long lists. InitData has to come before AppendRecord, since that takes nothing until
 * the data is loaded. running_ and recordType_ decide whether a new line reaches the view at once.
 * The player's own words go out through Send and touch no list.
 */
#include "social/chat/chat_room_record.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/codec/json.h"
#include "base/text/text.h"
#include "base/time/dates.h"
#include "core/ground.h"
#include "core/mvc/facade.h"
#include "core/names.h"
#include "core/player/server_clock.h"
#include "social/chat/chat_markup.h"
#include "social/chat/stream.h"
#include "social/chat/user_data.h"

namespace social {

using base::Value;

namespace {

constexpr char kConfig[] = "res/cfg/chatroomConfig.cfg";
constexpr char MSGSELF[] = "你";
constexpr std::string_view kVoiceLink = "chatsoundPlay&";

std::string ClockText(double moment) {
  if (moment == 0) return "";
  const base::DateFields date = base::LocalFields(moment);
  return fmt::format("{:02}:{:02}:{:02}", date.hour, date.minute, date.second);
}

}  // namespace

// One message of somebody, in the words of the templates.
struct ChatRoomRecord::Said {
  // MarkupOf puts these strings in as they are, so they have to be escaped beforehand. param
  // refers to the caller's object, so a Said must not outlive the call.
  std::string form;
  std::string name, evtname, uid;           // who
  std::string tarname, tarevtname, taruid;  // to whom, in private
  std::string msg;                          // markup
  const Param& param;
};

ChatRoomRecord::ChatRoomRecord(core::GameManager& game, Stream& stream, const UserData& users)
    : game_(game), stream_(stream), users_(users) {
  // MSGTYPE_ALL and MSGTYPE_GAME keep the code -1; Send refuses these two channels before it reads
  // a code.
  MSGCHANNEL[MSGTYPE_WORLD].code = protocol::PACKAGECODE_WORLD;
  MSGCHANNEL[MSGTYPE_GROUP].code = protocol::PACKAGECODE_GROUP;
  MSGCHANNEL[MSGTYPE_PERSON].code = protocol::PACKAGECODE_PERSON;
}

// ---- The player who is in

void ChatRoomRecord::InitData() {
  if (std::exchange(hasData_, true)) return;
  const auto bytes = game_.ground.files.Read(kConfig);
  config_ = ChatroomConfig(bytes ? base::ParseJson(bytes->view()) : Value());
  const auto set = [this](int channel, const std::string& form, double interval) {
    MSGCHANNEL[channel].msgStr = form;
    MSGCHANNEL[channel].timeInterval = interval;
  };
  set(MSGTYPE_WORLD, config_.msgFormatWorld, config_.msgFormatWorldTime);
  set(MSGTYPE_GROUP, config_.msgFormatGroup, config_.msgFormatWorldTime);
  set(MSGTYPE_PERSON, config_.msgFormatPerson, config_.msgFormatPersonTime);
}

void ChatRoomRecord::ReleaseData() {
  // The templates stay in place; it is hasData_ that makes AppendRecord refuse lines from here on.
  hasData_ = false;
  for (Lines& lines : lists_) lines.clear();
}

void ChatRoomRecord::dispose() {
  running_ = false;
  view_.reset();
}

// ---- The screen

void ChatRoomRecord::Init() {
  running_ = true;
  recordType_ = MSGTYPE_ALL;
  inputType = MSGTYPE_WORLD;
}

// A cut list is shown anew; one that is cut later in this pass is not the one that shows.
void ChatRoomRecord::CheckRefresh(bool force) {
  constexpr std::size_t kStay = 25;
  bool anew = force;
  for (int channel = 0; channel < kChannels; ++channel) {
    Lines& lines = lists_[channel];
    if (lines.size() > static_cast<std::size_t>(config_.recordNum)) {
      // With recordNum at 100, the 101st line cuts the list to the newest 25, so the next cut is
      // 76 lines away. recordNum must not be below kStay, or the iterator could fall before the
      // beginning; ChatroomConfig sees to that.
      lines.erase(lines.begin(), lines.end() - kStay);
      anew = true;
    }
    // While the screen sleeps, a cut alone does not reach the view, and neither does a line from
    // Add; CheckRefresh(true) brings the view up to date.
    if (anew && channel == recordType_ && view_ && (running_ || force)) view_->Show(lines);
  }
}

void ChatRoomRecord::SetRecordChannel(int channel) {
  if (channel < 0 || channel >= kChannels) return;
  recordType_ = channel == MSGTYPE_WORLD ? MSGTYPE_ALL : channel;
  CheckRefresh(true);
}

void ChatRoomRecord::ClearScreen() {
  // Only the shown channel's list is emptied; the same lines stay in the other channels that have
  // them.
  lists_[recordType_].clear();
  if (view_) view_->Show({});
}

bool ChatRoomRecord::AppendText(const std::string& markup) {
  if (markup.empty() || !view_) return false;
  const auto line = base::MakeRef<ChatLine>(markup);
  for (int channel = 0; channel < kChannels; ++channel) Add(line, channel);
  CheckRefresh();
  return true;
}

void ChatRoomRecord::Add(const base::Ref<ChatLine>& line, int channel) {
  lists_[channel].push_back(line);
  if (running_ && view_ && channel == recordType_) view_->Append(*line);
}

void ChatRoomRecord::OnLink(std::string_view target,
                            const base::Ref<platform::draw2d::Node>& icon) {
  constexpr std::string_view kEvent = "event:";
  if (target.starts_with(kEvent)) target.remove_prefix(kEvent.size());
  if (target.starts_with(kVoiceLink)) {
    return playSound(std::string(target.substr(kVoiceLink.size())), icon);
  }
  // "17|Ann" gives the uid 17 and the name Ann; "17" alone gives an empty name, since both cuts
  // are held to the text's length. With nothing before the bar there is nobody to tell of.
  const std::size_t bar = std::min(target.find('|'), target.size());
  if (bar == 0) return;
  ChatroomEvent event(ChatroomEvent::CLICKONE);
  event.uid = target.substr(0, bar);
  event.nickName = target.substr(std::min(bar + 1, target.size()));
  Dispatch(event);
}

std::string ChatRoomRecord::GetIconDesc(std::string_view className) const {
  if (className == "soundPlayMv") return "[语音]";
  for (const auto& face : config_.iconFace) {
    if (face.className == className) return face.desc;
  }
  return "";
}

// ---- What others say

bool ChatRoomRecord::AppendRecord(const std::string& msg, int type, const std::string& uname,
                                  const std::string& uid, const Param& param) {
  constexpr double kOld = 3'600'000;  // ms: nothing for the hub any more
  const bool isPrivate = type == MSGTYPE_PERSON;
  if (msg.empty() || type < MSGTYPE_WORLD || type >= kChannels || !hasData_) return false;
  // In private, the player's own line to somebody he has blocked is refused as well, by the
  // target's uid.
  if (users_.IsBlack(uid) || (isPrivate && users_.IsBlack(param.uid))) return false;
  const std::string& form = MSGCHANNEL[type].msgStr;
  if (form.empty()) return false;

  const auto payload = protocol::ChatPayload::Read(msg);
  if (payload.voice && !IsVoiceId(*payload.voice)) return false;
  const std::string& own = game_.session.uid;
  const std::string name = isPrivate && uid == own ? MSGSELF : uname;
  const std::string target = isPrivate && param.uid == own ? MSGSELF : param.uname;
  // The message is escaped first and gets its faces afterwards; the other way round, the markup of
  // the pictures would be escaped too.
  const auto line = base::MakeRef<ChatLine>(
      MarkupOf({.form = form,
                .name = EscapeSaid(name),
                .evtname = EscapeSaid(name),
                .uid = EscapeSaid(uid),
                .tarname = EscapeSaid(target),
                .tarevtname = EscapeSaid(param.uname),
                .taruid = EscapeSaid(param.uid),
                .msg = payload.voice ? VoiceMarkup(*payload.voice, payload.time)
                                     : WithFaces(EscapeSaid(payload.msg), config_),
                .param = param}));

  Add(line, MSGTYPE_ALL);
  Add(line, type);
  // A line without a name, or in private without the target's name, is also filed under the game's
  // channel.
  if ((isPrivate ? target : name).empty()) Add(line, MSGTYPE_GAME);
  CheckRefresh();
  // A line of unknown age counts as fresh. One from 59 minutes ago still goes to the hub, one from
  // exactly an hour ago does not.
  if (!running_ && (param.time == 0 || game_.clock.GetTime() - param.time < kOld)) {
    game_.facade.DispatchEvent(core::ModuleConfige::safehouse,
                               core::ConstSafeHouse::cmdTypeChatroomMsgUpdate,
                               Value::Record({{"text", line->markup}}));
  }
  return true;
}

std::string ChatRoomRecord::MarkupOf(const Said& said) const {
  std::string form = said.form;
  if (said.name.empty()) {  // nobody says it
    // These go before the template is filled, so that the same characters within a message are not
    // hit.
    form = base::ReplaceFirst(base::ReplaceFirst(form, ": ", ""), "[世界]", "");
  }
  return FillTemplate(form, {{"time", ClockText(said.param.time)},
                             {"evtname", said.evtname},
                             {"name", said.name},
                             {"uid", said.uid},
                             {"mvip", said.name.empty() ? "" : VipTag(said.param.mLevel)},
                             {"ovip", VipTag(said.param.oLevel)},
                             {"tarevtname", said.tarevtname},
                             {"taruid", said.taruid},
                             {"tarname", said.tarname},
                             {"msg", said.msg}});
}

// ---- What the player says

bool ChatRoomRecord::SendMessageText(const std::string& text, int channel,
                                     const std::string& target) {
  // The ampersand goes first: done last, it would escape the ampersands of the entities made for
  // the angle brackets.
  std::string escaped = base::ReplaceAll(text, "&", "&amp;");
  escaped = base::ReplaceAll(base::ReplaceAll(escaped, "<", "&lt;"), ">", "&gt;");
  return Send({.msg = escaped}, channel, target);
}

bool ChatRoomRecord::SendSoundMessage(const std::string& id, int channel, const std::string& target,
                                      double time) {
  return Send({.voice = id, .time = time}, channel, target);
}

bool ChatRoomRecord::Send(const protocol::ChatPayload& payload, int channel,
                          const std::string& target) {
  if (channel < MSGTYPE_WORLD || channel >= kChannels) return false;
  return stream_.SocketMessage(payload.Write(),
                               static_cast<protocol::ChatCode>(MSGCHANNEL[channel].code), target);
}

}  // namespace social
