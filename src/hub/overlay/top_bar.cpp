/*
 * Lays gold, diamonds and stamina in a row on a dark back, with the VIP badge to the right of it.
 * refreshTopCenter places each number where the one before it ends, then fits the back, the touch
 * areas and the badge to the new length. The badge hangs in board_.back() and not in the bar, so
 * showing, scaling and disposing are done for it separately. refreshVIP rebuilds it only when its
 * kind or level has changed.
 */
#include "hub/overlay/top_bar.h"

#include <algorithm>
#include <array>

#include "base/time/dates.h"
#include "core/player/player.h"
#include "hub/sf_config.h"

namespace hub {

namespace {

constexpr double kTop = 30, kHeight = 48, kGap = 10, kDigit = 21;
constexpr double kBetween = 30;  // a number and the next icon

// The crown of a member, from this level on.
constexpr std::pair<int, const char*> kCrowns[] = {
    {14, "HG0"}, {10, "HG1"}, {6, "HG2"}, {3, "HG4"}, {1, "HG3"}};
constexpr int kRedFrom = 6;  // levels whose number is red

// What can be bought has a plus at its lower right corner.
Ref<Container> NewWithPlus(const Board& board, const char* picture) {
  const auto group = MakeRef<Container>();
  const auto icon = board.NewImage(picture), plus = board.NewImage("jia");
  plus->name = "plus";
  // Scaled first, for its place is reckoned from its size.
  plus->SetScale(0.5);
  plus->SetPosition(icon->width() - plus->width() - 3, icon->height() - plus->height() + 3);
  group->Add(icon);
  group->Add(plus);
  return group;
}

// The device's day, as it has always been written here: months count from 0, without zeros.
std::string DayStamp(std::int64_t now) {
  // 5 March 2024 gives "202425". It is only compared for equality with an earlier stamp.
  const base::DateFields day = base::LocalFields(double(now));
  return std::to_string(day.year) + std::to_string(day.month - 1) + std::to_string(day.day);
}

}  // namespace

TopBar::TopBar(Board& board, double x)
    : board_(board),
      back_(board.NewBack("back_black_all", 200, kHeight)),
      vip_(MakeRef<Container>()) {
  const double s = board.stage.s;
  SetPosition(x, kTop * s);
  SetScale(s);
  Add(back_);
  gold_ = AddNumber(board.NewImage("jinbi"));
  diamonds_ = AddNumber(NewWithPlus(board, "zunshi"));
  stamina_ = AddNumber(NewWithPlus(board, "xin2"));
  vip_->SetScale(s);
  vip_->SetY(kGap * s);
  board.back().Add(vip_);
  // Zeros give everything a place and a touch area until the first real numbers arrive.
  refreshTopCenter(0, 0, 0);
}

void TopBar::Dispose() {
  vip_->Dispose();
  Container::Dispose();
}

void TopBar::SetShown(bool on) {
  SetVisible(on);
  vip_->SetVisible(on);
}

// ---- Numbers

TopBar::Number TopBar::AddNumber(const Ref<Node>& icon) {
  const Number number{icon, NewLine(kDigit, kHeight, 28, "青铃兄弟普通")};
  icon->SetY((kHeight - icon->height()) / 2);
  Add(icon);
  Add(number.text);
  return number;
}

void TopBar::Show(const Number& number, double x, std::int64_t value) {
  const std::string text = std::to_string(value);
  number.icon->SetX(x);
  number.text->SetX(x + number.icon->width() + 5);
  // The room grows with the digits: 12345 gets 5 * 21 = 105.
  number.text->SetWidth(kDigit * double(text.size()));
  number.text->SetText(text);
  number.icon->Snap();
  number.text->Snap();
}

void TopBar::refreshTopCenter(std::int64_t gold, std::int64_t diamonds, std::int64_t stamina) {
  // The coin hangs over the left end of the back by 0.4 of its width. The order of these calls
  // matters, since each start is read from the end of the number before.
  Show(gold_, -0.4 * gold_.icon->width(), gold);
  Show(diamonds_, gold_.end() + kBetween, diamonds);
  Show(stamina_, diamonds_.end() + kBetween, stamina);
  back_->SetWidth(stamina_.end() + 30);
  SetArea(SfConfig::GAME_MONEY, gold_);
  SetArea(SfConfig::USER_MONEY, diamonds_);
  SetArea(SfConfig::LIFE, stamina_);
  PlaceVip();
}

void TopBar::SetArea(std::string_view key, const Number& number) {
  const double s = board_.stage.s, left = number.icon->x();
  constexpr double kAbove = 20;  // from there down to the plus, which hangs over the lower edge
  // From the bar's units to those of the stage: with the bar at 200 and a scale of 0.5, an icon at
  // 100 begins at 250.
  const Rect area{x() + left * s, y() - kAbove, (number.end() - left + kGap) * s,
                  height() + kAbove};
  // A known area only gets a new rectangle, so that a click switched off elsewhere stays off.
  if (HitArea* known = board_.areas.Find(key)) {
    known->eventArea = area;
  } else {
    board_.areas.Set(key, {.eventArea = area});
  }
}

// ---- VIP

TopBar::Kind TopBar::handleVIPState(int level) const {
  // A member leaves the stored state untouched. For others the first call writes today's stamp and
  // answers kFirstDay, as do later calls on that day; from the next day on it is kPlain.
  if (level > 0) return kMember;
  HouseData& data = board_.data;
  const std::string key = data.uid() + "vip", today = DayStamp(board_.maker.game.clock.GetTime());
  const Value known = data.GetUserState(key);
  if (known.isRecord()) return known["time"].textOr("") == today ? kFirstDay : kPlain;
  data.SetUserState(key, Value::Record({{"time", today}}));
  return kFirstDay;
}

void TopBar::refreshVIP() {
  const int level = board_.maker.game.player.account.vip();
  const Kind kind = handleVIPState(level);
  // vipKind_ starts as kNone, which handleVIPState does not return, so the first call gets
  // through.
  if (kind == vipKind_ && level == vipLevel_) return;
  vipKind_ = kind;
  vipLevel_ = level;
  vip_->DisposeAll();
  if (kind != kMember) {
    vip_->Add(board_.NewImage(kind == kFirstDay ? "vipPic" : "firstPay"));
    return PlaceVip();
  }
  // The rows fall from high to low, so the first one that the level reaches is right: 7 passes 14
  // and 10 and stops at 6, "HG2". A member has at least 1, so a row is found.
  const auto crown = std::find_if(std::begin(kCrowns), std::end(kCrowns),
                                  [level](const auto& row) { return level >= row.first; });
  const auto picture = board_.NewImage(crown->second);
  const auto number =
      NewLine(picture->width(), 30, 28, level < kRedFrom ? "青铃兄弟V黄" : "青铃兄弟V红");
  number->SetAlign(HAlign::Centre);
  number->SetPosition(2, 28);
  number->SetText(std::to_string(level));
  vip_->Add(picture);
  vip_->Add(number);
  PlaceVip();
}

void TopBar::PlaceVip() {
  // Depends on the bar's width, so it has to follow each change of the numbers.
  vip_->SetX(x() + width() + kGap);
  vip_->Snap();
  HitArea* known = board_.areas.Find(SfConfig::VIP);
  if (!known) known = &board_.areas.Set(SfConfig::VIP, {.obj = vip_});
  known->eventArea = vip_->Bounds();
}

}  // namespace hub
