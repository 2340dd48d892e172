#include "social/room/chat_room.h"

#include "base/properties/properties_builder.h"
#include "base/text/text.h"
#include "core/states/state_records.h"
#include "social/mail/proxy_mail.h"
#include "social/mail/send_email.h"
#include "social/room/chat_room_face.h"
#include "social/room/log_view.h"
#include "social/room/select_channel.h"
#include "social/room/user_name_list.h"
#include "social/room/user_operate_box.h"

namespace social {

using platform::draw2d::Point;
using platform::draw2d::Rect;

namespace {

constexpr const char* kModule = "chatroom";
// From the corner of the main panel.
constexpr Rect kLog{94, 60, 880, 400};
constexpr double kInputHeight = 40, kInputBorder = 20;

}  // namespace

ChatRoom::ChatRoom(core::GameManager& game, ui::SLUIMaker& maker, Chat& chat)
    : BaseUi(game),
      maker_(maker),
      chat_(chat),
      panel_(maker, *this, "res/cfg/uiConfiChatRoom.cfg", kModule) {
  panel_.onShown = {this, &ChatRoom::OnShown};
  panel_.onTouch = {this, &ChatRoom::OnTouch};
}

const base::PropertyTable& ChatRoom::properties() const {
  static const base::PropertyTable table =
      base::PropertyTable::Of<ChatRoom>("ChatRoom", &Node::Properties())
          .Method<&ChatRoom::SelectTabFun>("SelectTabFun", base::kData)
          .Method<&ChatRoom::OnClickTab>("OnClickTab", base::kData);
  return table;
}

// ---- From opening to closing

void ChatRoom::init() {
  ChatRoomRecord& record = chat_.record;
  chat_.speech.Forget();
  chat_.MakeUp();
  if (!record.view()) {
    const platform::draw2d::TextFormat format{
        .font = "Microsoft YaHei", .size = 24, .colour = kInk, .leading = 6};
    record.Build(MakeRef<LogView>(game.ground, record, kLog.width, kLog.height, format));
  }
  record.Init();
  opening.Own(record.Listen(ChatroomEvent::CLICKONE, {this, [this](base::Event& event) {
                                                        const auto& who =
                                                            static_cast<ChatroomEvent&>(event);
                                                        OpenCard(who.uid, who.nickName);
                                                      }}));
  input_ = MakeRef<TypingField>(
      game,
      TypingField::Options{.width = 1, .height = kInputHeight, .maxChars = protocol::kLongestLine});
  input_->name = "input";
  input_->field->SetText(chat_.unsent);
  input_->field->Listen(platform::draw2d::event::kKeyUp,
                        {this, [this](base::Event& event) {
                           const auto& key = static_cast<platform::app::KeyEvent&>(event);
                           if (key.code == platform::app::key::kEnter) SendMessage();
                         }});
  voice_ = MakeRef<VoiceButton>(maker_, kModule, *this, chat_);
  panel_.Open();
}

void ChatRoom::release() {
  ClosePopup();
  HideInputTextBox();
  voice_ = {};
  chat_.speech.Forget();
  chat_.record.sleep();
  panel_.Close();
  RemoveAll();  // the log lives on
  chat_.unsent = input_->field->text();
  input_ = {};
  target_ = {};
}

void ChatRoom::Leave(core::GameManager& game) {
  auto& state = game.facade.GetStateItem<core::StateChatroom>();
  const Value call = std::exchange(state.closeOpen, nullptr);
  if (call.toBool()) return game.CallFun(call);
  const int back = std::exchange(state.closeToOpenModule, -1);
  game.facade.SetState(back == -1 ? core::STATE_HOUSE : back);
}

// What stands on the classic layer finds its place on the panel.
void ChatRoom::OnShown() {
  if (input_->parent()) return;
  const auto areaOf = [this](core::Text key) { return maker_.GetItemArea(kModule, key, -1, true); };
  const Rect back = areaOf("back"), line = areaOf("inputBack");
  inputArea_ = {line.x + kInputBorder, line.y + int((line.height - kInputHeight) / 2),
                line.width - 2 * kInputBorder, kInputHeight};
  Add(input_);
  const auto& log = chat_.record.view();
  log->SetPosition(back.x + kLog.x, back.y + kLog.y);
  Add(log);
  PlaceInput();
  chat_.record.CheckRefresh(true);
}

// ---- Touches

void ChatRoom::OnTouch(const ui::ItemTouch& touch) {
  if (!panel_.isOpen()) return;  // the end of a touch under which the screen was left
  if (touch.key == VoiceButton::kItem) return voice_->OnTouch(touch);
  if (touch.type == ui::SLMouseEvent::TYPE_DOWN) lastTouchKey_ = touch.key;
  if (touch.type != ui::SLMouseEvent::TYPE_UP) return;
  if (std::exchange(lastTouchKey_, "") == touch.key) Act(touch.key);
}

void ChatRoom::Act(std::string_view item) {
  if (item == "send") SendMessage();
  if (item == "face") OpenFaces();
  if (item == "selectBack") OpenChannels();
  if (item == "attention") OpenNames(UserData::kFollowed);
  if (item == "blackList") OpenNames(UserData::kBlocked);
  if (item == "yuyin") ShowVoiceMode(true);
  if (item == "jianpan") ShowVoiceMode(false);
  if (item == "btn_close") Leave(game);
}

void ChatRoom::ShowVoiceMode(bool on) {
  const std::pair<const char*, bool> items[] = {
      {"yuyin", !on},   {"inputBack", !on},   {"jianpan", on},         {"speakBut", on},
      {"SpeakTxt", on}, {"stopSpeak", false}, {"stopSpeakTxt", false}, {"speakTip", false}};
  Value changes = Value::List();
  for (const auto& [key, visible] : items) {
    changes.Push(Value::Record({{"key", key}, {"visible", visible}}));
  }
  maker_.RefreshSLUI(kModule, changes);
  input_->SetVisible(!on);
  on ? input_->field->Blur() : input_->Begin();  // keys write only where one sees it
  if (target_) target_->SetVisible(!on);
}

// ---- Channels

void ChatRoom::OnClickTab(const std::string&, const std::string& tab) {
  constexpr int SelectChannelMap[] = {ChatRoomRecord::MSGTYPE_WORLD, ChatRoomRecord::MSGTYPE_GROUP,
                                      ChatRoomRecord::MSGTYPE_GAME, ChatRoomRecord::MSGTYPE_PERSON};
  const int index = Value(tab).toInt();
  if (index >= 0 && index < int(std::size(SelectChannelMap))) {
    chat_.record.SetRecordChannel(SelectChannelMap[index]);
  }
}

void ChatRoom::SelectTabFun(const std::string& bar, const std::string& tab) {
  OnClickTab(bar, tab);
  const int shown = chat_.record.recordType();
  if (shown == ChatRoomRecord::MSGTYPE_GAME) return;  // nobody speaks there
  SetInputChannel(shown == ChatRoomRecord::MSGTYPE_ALL ? ChatRoomRecord::MSGTYPE_WORLD : shown);
}

void ChatRoom::SetInputChannel(int channel) {
  const auto* choice = SelectChannel::ChoiceOf(channel);
  chat_.record.inputType = channel;
  constexpr const char* kPrivate = "chat_b";
  panel_.Set("selectText", {{"className", choice ? choice->picture : kPrivate},
                            {"x", "@selectBack.center@"},
                            {"y", "@selectBack.center@"}});
  PlaceInput();
}

void ChatRoom::ChangeToPersonTalk(const std::string& uid, const std::string& name) {
  chat_.adapter.talkTargetID = uid;
  chat_.adapter.personTargetName = name;
  SetInputChannel(ChatRoomRecord::MSGTYPE_PERSON);
}

// Behind the name of the other one, if there is any.
void ChatRoom::PlaceInput() {
  constexpr double kLongestName = 140, kBetween = 20;
  if (!input_->parent()) return;  // the panel is still on its way
  if (target_) target_->RemoveFromParent();
  target_ = {};
  Rect area = inputArea_;
  const bool whispers = chat_.record.inputType == ChatRoomRecord::MSGTYPE_PERSON;
  if (whispers && !chat_.adapter.personTargetName.empty()) {
    target_ = LineOf("[" + chat_.adapter.personTargetName + "]", 24, 0xB4480F, true, kLongestName);
    target_->SetPosition(area.x, area.y + (area.height - target_->height()) / 2);
    target_->touchable = false;
    target_->SetVisible(input_->visible());
    Add(target_);
    area.x += target_->width() + kBetween;
    area.width -= target_->width() + kBetween;
  }
  input_->SetPosition(area.x, area.y);
  input_->SetWidth(area.width);
}

void ChatRoom::SendMessage() {
  if (!input_->visible()) return ShowVoiceMode(false);  // he sees first what stands there
  const ChatSpeech::Said said = chat_.speech.SendMessage(input_->field->text());
  if (said.input) input_->field->SetText(*said.input);
}

// ---- What lies over the screen for a moment

void ChatRoom::Open(const Ref<Popup>& popup) {
  ClosePopup();
  popup_ = popup;
  if (!popup_->onBeside) popup_->onBeside = {this, &ChatRoom::ClosePopup};
  typesOn_ = input_->field->focused();
  input_->field->Blur();
  Add(popup_);
}

void ChatRoom::ClosePopup() {
  if (const auto popup = std::exchange(popup_, {})) popup->RemoveFromParent();
  if (std::exchange(typesOn_, false) && !game.facade.hasBase()) input_->field->Focus();
}

void ChatRoom::OpenChannels() {
  const Rect button = maker_.GetItemArea(kModule, "selectBack", -1, true);
  const auto choose = [this](int channel) {
    ClosePopup();
    SetInputChannel(channel);
  };
  Open(MakeRef<SelectChannel>(maker_, chat_.record.inputType,
                              Point{button.x + button.width / 2, button.y - 10},
                              base::Callback<int>{this, choose}));
}

void ChatRoom::OpenFaces() {
  if (!input_->visible()) ShowVoiceMode(false);
  const Rect button = maker_.GetItemArea(kModule, "face", -1, true);
  const auto write = [this](const std::string& face) {
    ClosePopup();
    // As with keys, nothing comes once the line is full: half a face would be none.
    const std::string text = input_->field->text() + face;
    if (base::Utf16Length(text) <= protocol::kLongestLine) input_->field->SetText(text);
  };
  Open(MakeRef<ChatRoomFace>(maker_, chat_.record.config().iconFace,
                             Point{button.x + button.width / 2, button.y},
                             base::Callback<const std::string&>{this, write}));
}

void ChatRoom::OpenNames(UserData::List list) {
  const bool followed = list == UserData::kFollowed;
  const auto players = chat_.users.GetNameList(list);
  if (players.empty()) {
    return AddMsg({.info = followed ? "没有关注任何玩家！" : "没有屏蔽任何玩家！",
                   .btns = {{"取消|1", "确定|1"}}});
  }
  const Rect button = maker_.GetItemArea(kModule, followed ? "attention" : "blackList", -1, true);
  const auto pick = [this](const UserNameItem& player) { OpenCard(player.UID, player.userName); };
  Open(MakeRef<UserNameList>(maker_, players, Point{button.x, button.y + button.height / 2},
                             base::Callback<const UserNameItem&>{this, pick}));
}

void ChatRoom::OpenCard(const std::string& uid, const std::string& name) {
  const bool own = uid == game.session.uid;
  const auto card =
      MakeRef<UserOperateBox>(maker_, chat_.users, name, uid,
                              own ? UserOperateBox::BUTTON_BLACK_SET : UserOperateBox::kStranger);
  card->talk = {this, [this, uid, name] {
                  ChangeToPersonTalk(uid, name);
                  if (input_->visible()) input_->Begin();
                }};
  card->writeMail = {this, [this, uid, name] { WriteMail(uid, name); }};
  card->done = {this, &ChatRoom::ClosePopup};
  Open(card);
}

// What doesn't arrive comes back.
void ChatRoom::WriteMail(const std::string& uid, const std::string& name, const std::string& text) {
  const auto send = [=, this](const std::string& written) {
    const auto again = [=, this] { WriteMail(uid, name, written); };
    GetProxy<ProxyMail>()->sendMsgToUser(uid, written, "", opening.Guard(again));
  };
  Open(MakeRef<SendEmail>(maker_, name, text, base::Callback<const std::string&>{this, send}));
}

}  // namespace social
