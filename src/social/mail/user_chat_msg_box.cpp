#include "social/mail/user_chat_msg_box.h"

#include <algorithm>
#include <set>

#include "base/codec/json.h"
#include "base/time/dates.h"
#include "core/game_manager.h"
#include "core/player/player_lookup.h"
#include "platform/draw2d/text/layout/markup.h"
#include "platform/draw2d/text/measure.h"
#include "social/mail/letters.h"
#include "ui/widgets/scroll/sl_scroll_area.h"

namespace social {

namespace {

constexpr double kWide = 724;  // of the list
constexpr double kHead = 76, kTail = 28, kText = 25, kLongest = 400;
constexpr const char* kFont = "Microsoft YaHei";
constexpr const char* kList = "mailContain";

}  // namespace

// ---- A bubble

ChatMsgBar::ChatMsgBar(ui::SLUIMaker& maker, const std::string& text, const std::string& time,
                       bool own)
    : head_(PictureOf(maker, "CPublic_greyCircle")) {
  constexpr double kSide = 22, kTop = 13, kBeside = 12, kLeading = 8;
  const platform::draw2d::TextFormat format{.font = kFont, .size = kText, .leading = kLeading};
  const auto size = platform::draw2d::Measure(text, format, kLongest);
  const double width = size.width + 2 * kSide + 2, height = std::max(60.0, size.height + 2 * kTop);
  const double x = own ? kHead + kTail - 8 : kWide - kHead - kTail + 8 - width;
  const auto add = [this](const Ref<Node>& node, double left, double top) {
    node->SetPosition(left, top);
    Add(node);
  };
  add(PanelOf(maker, own ? "talk_own_all" : "talk_other_all", width, height), x, 4);
  add(PictureOf(maker, own ? "talk_own_tail" : "talk_other_tail"), own ? x - 24 : x + width - 4,
      20);
  const auto words = MakeRef<TextField>(size.width + 6, size.height + 4, "", kFont, kText, kInk);
  words->SetAlign(platform::draw2d::HAlign::Left, platform::draw2d::VAlign::Top);
  words->SetDefaultFormat({.font = kFont, .size = kText, .colour = kInk, .leading = kLeading});
  words->SetText(text);
  add(words, x + kSide, 4 + (height - size.height) / 2);
  const auto clock = LineOf(time, 18, kGrey);
  add(clock, own ? x + width + kBeside : x - kBeside - clock->width(), height - clock->height());
  add(head_, own ? 0 : kWide - kHead, 0);
  SetHead(head_->texture());
  tall_ = std::max(kHead, height + 4);
  touchable = false;
}

void ChatMsgBar::SetHead(const Ref<Texture>& head) {
  if (!head) return;
  head_->SetTexture(head);
  head_->SetWidth(kHead);
  head_->SetHeight(kHead);
}

// ---- The conversation

std::vector<UserChatMsgBox::Message> UserChatMsgBox::MessagesOf(const Value& texts) {
  std::vector<std::pair<double, Message>> sorted;
  for (const Value& text : texts.items()) {
    const Value message = base::ParseJson(text.text());
    if (!message.isRecord()) continue;
    const double moment = base::ParseServerTime(message["ptime"].textOr(""));
    const std::string time = ShortTime(moment);
    sorted.push_back({moment,
                      {.uid = message["who"].textOr(""),
                       .msg = message["msg"].textOr(""),
                       .time = time.substr(time.find(' ') + 1)}});
  }
  std::ranges::stable_sort(sorted, {}, &std::pair<double, Message>::first);
  std::vector<Message> messages;
  for (auto& [moment, message] : sorted) messages.push_back(std::move(message));
  return messages;
}

UserChatMsgBox::UserChatMsgBox(ui::SLUIMaker& maker, std::string name,
                               std::vector<Message> showData, base::Callback<bool> callBackFun)
    : Dialog(maker, "res/cfg/configChatBox.cfg"),
      name_(std::move(name)),
      showData_(std::move(showData)),
      callBackFun_(std::move(callBackFun)) {
  tapBeside = {this, [this] { callBackFun_(false); }};
}

void UserChatMsgBox::OnBuilt() {
  constexpr double kBetween = 12;
  Set("chaterName", "text", platform::draw2d::EscapeMarkup(name_));
  double y = 0;
  for (const Message& message : showData_) {
    const bool own = message.uid == maker_.game.session.uid;
    const auto bar = MakeRef<ChatMsgBar>(maker_, message.msg, message.time, own);
    maker_.AddItemToModule(
        moduleName(), bar,
        Value::Record(
            {{"key", "bar_" + std::to_string(bars_.size())}, {"y", y}, {"noResetBase", true}}),
        kList);
    y += bar->tall() + kBetween;
    bars_.push_back(bar);
  }
  const auto list = maker_.GetItemByKey<ui::SLScrollArea>(moduleName(), kList);
  if (list) list->SetItemY(std::min(0.0, list->height() - y));
  LookUpHeads();
}

void UserChatMsgBox::LookUpHeads() {
  std::set<std::string> uids;
  for (const Message& message : showData_) uids.insert(message.uid);
  const auto show = [this](int, const Value& players) {
    for (const auto& [uid, player] : players.entries()) {
      const auto picture = player["headBmd"].hostAs<platform::draw2d::Bitmap>();
      const auto head = picture ? Texture::Make(picture) : nullptr;
      for (std::size_t i = 0; i < bars_.size(); ++i) {
        if (showData_[i].uid == uid) bars_[i]->SetHead(head);
      }
    }
  };
  constexpr int kWithHeads = 2;
  if (!uids.empty()) {
    maker_.game.players.GetUsrHeadOrNickName({uids.begin(), uids.end()}, {this, show}, kWithHeads);
  }
}

void UserChatMsgBox::OnClick(std::string_view key) {
  if (key == "closeBtn") callBackFun_(false);
  if (key == "sendButton") callBackFun_(true);
}

}  // namespace social
