/*
 * Shows requests one at a time on a single card. showMsg puts a request in line, ShowNext takes
 * the first and fills the card, and a click on one of its buttons closes the card before the
 * callback gets the button and the number. built_ and hiding_ decide whether a request shows at
 * once, waits for the card to be built, or waits until it has gone and opens again. The number
 * changes through SetNum, which keeps it in range and redraws the prices.
 */
#include "heroes/shared/prop_msg_box.h"

#include <algorithm>

#include "common/rules/prices.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "net/files/cookie.h"
#include "platform/app/application.h"
#include "ui/modules/modules.h"
#include "ui/touches/touch_router.h"

namespace heroes {

namespace {

// By `ButtonText`.
constexpr const char* kTexts[] = {"确定", "购买", "兑换", "出售", "使用", "删除", "领取", "丢弃"};
constexpr struct {
  const char *up, *down;
} kFaces[] = {{"btn_r_120", "btn_r_p_120"}, {"btn_y_119", "btn_y_p_119"}};  // by `ButtonStyle`

constexpr const char* kTipSeen = "propMsgBoxLongClickTip";
constexpr int kButtons = 2;

}  // namespace

PropMsgBox::PropMsgBox(ui::SLUIMaker& maker) : Dialog(maker, "res/cfg/configPropMsgBox.cfg") {
  cancelItem = "closeBtn";
}

// ---- From a request to its answer

void PropMsgBox::showMsg(Request request) {
  waiting_.push_back(std::move(request));
  // While the card is closing, the request just waits, and OnHidden opens the card again for it.
  if (hiding_) return;
  if (built_) return ShowNext();
  Open();
}

void PropMsgBox::OnBuilt() {
  built_ = true;
  ShowNext();
}

void PropMsgBox::ShowNext() {
  if (waiting_.empty()) return;
  shown_ = std::move(waiting_.front());
  waiting_.pop_front();
  // A button still held for the former request must not count on in this one.
  held_.Clear();
  SetLine("prop_name", shown_->name, {.top = 24, .width = 286, .letters = 44});
  Change("prop_show", {{"url", shown_->showPic}, {"visible", !shown_->showPic.empty()}});
  // Selling and throwing away take from what the player has, so only with these buttons is maxNum
  // shown as a total.
  const auto own = [](const Button& button) {
    return button.text == SELL_TEXT || button.text == THROW_TEXT;
  };
  const bool counted = std::ranges::any_of(shown_->buts, own);
  Change("propTotalNum", {{"text", counted ? std::to_string(shown_->maxNum) : ""}});
  ShowInfo();
  for (int i = 0; i < kButtons; ++i) ShowButton(i);
  // This comes after ShowButton, because ShowPrice works from the place that the button has been
  // given.
  SetNum(MIN_NUM);
  const bool knowsTip = maker_.game.ground.cookie.userCookie()[kTipSeen].toBool();
  Change("bubble_num", {{"visible", most() > MIN_NUM && !knowsTip}});
}

void PropMsgBox::Dismiss() {
  // Without a shown request, clicks and presses are ignored while the card slides away.
  shown_.reset();
  held_.Clear();
  hiding_ = true;
  Hide();
}

void PropMsgBox::OnHidden() {
  hiding_ = built_ = false;
  Close();
  if (!waiting_.empty()) Open();
}

void PropMsgBox::hide() {
  // Requests still in line are dropped without an answer; only the one on show hears -1. If it is
  // already being dismissed, nobody is called.
  waiting_.clear();
  if (!built_) return Close();
  if (!shown_) return;
  const auto callBack = shown_->callBack;
  Dismiss();
  callBack(-1, 0);
}

void PropMsgBox::Answer(int button) {
  // Both values are copied first, because Dismiss destroys the request that holds the callback.
  // The call comes last, so it may ask for another card.
  const auto callBack = shown_->callBack;
  const int num = num_;
  Dismiss();
  callBack(button, num);
}

// ---- What it shows

void PropMsgBox::Change(std::string_view key,
                        std::initializer_list<std::pair<std::string_view, Value>> changes) {
  Value change = Value::Record(changes);
  change.Set("key", key);
  maker_.ResetItemShow(moduleName(), change);
}

// Everything below it moves with the height of the text. A text that is too long scrolls.
void PropMsgBox::ShowInfo() {
  const Value config = description()["contentConfig"];
  const auto number = [&](const char* key) { return config[key].numberOr(0); };
  Change("content_key", {{"text", shown_->info}});
  const auto text = maker_.GetItemByKey(moduleName(), "content_key");
  const double full = text ? text->height() : 0;
  // With limits of 100 and 200, a text 300 high gets a window of 200 and scrolls over 300; one of
  // 40 gets 100 for both and stays still.
  const double height = std::clamp(full, number("minHeight"), number("maxHeight"));
  const double width = number("textWidth");
  maker_.ResetScrollShowSize(moduleName(), "scroll_content", width, height);
  maker_.ResetScrollItemSize(moduleName(), "scroll_content", width, std::max(full, height));
  maker_.SetScrollState(moduleName(), "scroll_content", full > height);
  Change("info_back", {{"height", height + number("margins")}});

  const double below = number("y") + height + number("spaceY");
  // The row for choosing a number takes up height only when there is something to choose;
  // otherwise the buttons move up into its place.
  const double buttons = below + (shown_->maxNum > 0 ? number("numContainHeight") : 0);
  Change("changeNum_contain", {{"visible", shown_->maxNum > 0}, {"y", below}});
  Change("button_contain", {{"y", buttons}});
  Change("kuang_425", {{"height", buttons + number("buttonHeight") - number("spaceEnd")}});
}

void PropMsgBox::ShowButton(int index) {
  const bool has = index < int(shown_->buts.size());
  const std::string button = Key("button_", index), text = Key("text_", index);
  Change(button, {{"visible", has}});
  Change(text, {{"visible", has}});
  if (!has) return;
  const Value place = description()["buttonConfig"][shown_->buts.size() > 1 ? "two" : "one"][index];
  const Button& wanted = shown_->buts[std::size_t(index)];
  // The word moves up when a price has to stand beneath it.
  const double lift = wanted.unitPrice > 0 ? description()["buttonConfig"]["lift"].toNumber() : 0;
  Change(button, {{"upState", kFaces[wanted.style].up},
                  {"downState", kFaces[wanted.style].down},
                  {"x", place["x"]}});
  Change(text, {{"className", kTexts[wanted.text]},
                {"x", place["textX"]},
                {"y", place["textY"].toNumber() - lift}});
}

// Below the word, in the middle of the button; a long one is smaller.
void PropMsgBox::ShowPrice(int index, const Button& button) {
  constexpr double kGap = 6, kRoom = 0.74;  // of a round button's width, as low as this
  const std::string price = Key("price_", index), unit = Key("unit_", index);
  const bool has = button.unitPrice > 0;
  Change(unit, {{"visible", has}});
  // The scale goes back to 1 before the text is measured below, or an earlier shrinking would
  // count in its width.
  Change(price, {{"visible", has},
                 {"scaleX", 1},
                 {"scaleY", 1},
                 {"text", has ? common::PriceText(double(button.unitPrice) * num_) : ""}});
  if (!has) return;
  const auto face = maker_.GetItemByKey(moduleName(), Key("button_", index));
  const auto icon = maker_.GetItemByKey(moduleName(), unit);
  const auto text = maker_.GetItemByKey(moduleName(), price);
  if (!face || !icon || !text) return;
  const double full = std::max(text->width(), 1.0);
  // With a button 120 wide and an icon of 20, the text has 0.74 * 120 - 6 - 20 = 62.8. A price 100
  // wide is scaled by 0.628, and the row starts 15.6 from the button's left edge.
  const double wide = std::min(full, kRoom * face->width() - kGap - icon->width());
  const double scale = wide / full;
  Change(price, {{"scaleX", scale}, {"scaleY", scale}});
  const double x = face->x() + (face->width() - wide - kGap - icon->width()) / 2;
  Change(price, {{"x", x}});
  Change(unit, {{"className", button.unit}, {"x", x + wide + kGap}});
}

// ---- How many

int PropMsgBox::most() const {
  // A maxNum of 250 gives 99. With 0 the player can't choose and the callback receives 1.
  return shown_->maxNum > 0 ? std::min(shown_->maxNum, MAX_NUM) : MIN_NUM;
}

void PropMsgBox::SetNum(int num) {
  num_ = std::clamp(num, MIN_NUM, most());
  Change("select_num", {{"text", std::to_string(num_)}});
  for (int i = 0; i < kButtons; ++i) {
    // A place without a button gets an empty one with price 0, which hides a price left from the
    // former request.
    ShowPrice(i, i < int(shown_->buts.size()) ? shown_->buts[std::size_t(i)] : Button());
  }
}

void PropMsgBox::AskNum() {
  const auto take = [this](const std::string& text, bool confirmed) {
    // The card may have gone while the player was typing. SetNum brings the entry into range, so
    // "0" becomes 1.
    if (confirmed && shown_) SetNum(Value(text).toInt());
  };
  maker_.game.ShowInputTextBox({.callBack = {this, take}, .maxChars = 2, .restrict = "0-9"});
}

void PropMsgBox::OnPress(std::string_view key) {
  if (!shown_ || (key != "btn_jia" && key != "btn_jian")) return;
  direction_ = key == "btn_jia" ? 1 : -1;
  heldFrames_ = 0;
  held_.Clear();
  held_.Own(maker_.game.ground.app.time.frames.EveryFrame({this, &PropMsgBox::Repeat}));
}

void PropMsgBox::Repeat() {
  constexpr int kFirst = 15, kEvery = 2;  // frames
  if (!maker_.touches.isFollowing()) return held_.Clear();
  // Steps come at frames 15, 17, 19 and so on while the finger stays down. A shorter tap ends
  // before the first and counts once, in OnClick.
  if (++heldFrames_ < kFirst || (heldFrames_ - kFirst) % kEvery != 0) return;
  ForgetTip();
  SetNum(num_ + direction_);
}

// The player knows now that the buttons can be held.
void PropMsgBox::ForgetTip() {
  auto& cookie = maker_.game.ground.cookie;
  Value player = cookie.userCookie();
  // Repeat comes here at each step; once the mark is set, the cookie isn't written again.
  if (player[kTipSeen].toBool()) return;
  if (player.Set(kTipSeen, 1)) cookie.FlushCookie();
  Change("bubble_num", {{"visible", false}});
}

// ---- Touches

void PropMsgBox::OnClick(std::string_view key) {
  if (!shown_) return;
  held_.Clear();
  if (key == "closeBtn") return Dismiss();
  if (key == "btn_jia") return SetNum(num_ + 1);
  if (key == "btn_jian") return SetNum(num_ - 1);
  if (key == "selectNumBack") return AskNum();
  for (int i = 0; i < int(shown_->buts.size()); ++i) {
    if (key == Key("button_", i)) return Answer(i);
  }
}

}  // namespace heroes
