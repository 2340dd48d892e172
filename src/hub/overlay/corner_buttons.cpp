#include "hub/overlay/corner_buttons.h"

#include "core/player/menu_badges.h"
#include "platform/draw2d/tree/quad.h"

namespace hub {

using SfConfig::Badge, SfConfig::Button;

namespace {

constexpr double kLocked = 0.5, kVeil = 0.5;  // alpha
constexpr std::uint32_t kInk = 0x141B2D;
constexpr int kMostCount = 9;

// Its picture, without its badge.
Ref<Node> PictureOf(const Container& button) { return button.at(0); }

}  // namespace

void CornerButtons::initBtns() {
  if (!buttons_.empty()) return;
  for (const Button& config : SfConfig::atfUIBtnConfig) {
    if (board_.data.isHidden(config.key)) continue;
    Item& item = buttons_.emplace_back(NewButton(config));
    const bool isMore = config.key == SfConfig::MORE_BTN;
    (isMore ? board_.top() : board_.back()).Add(item.node);
    const Rect picture = PictureOf(*item.node)->Bounds();
    board_.areas.Set(config.key,
                     {.obj = item.node,
                      .eventArea = {picture.x, picture.y,
                                    picture.width + config.spacex * board_.stage.s, picture.height},
                      .picture = picture,
                      .isScale = true});
  }
  if (const Item* more = Find(SfConfig::MORE_BTN)) AddMenu({more->node->x(), more->node->y()});
  for (const auto key : {SfConfig::MORE_BTN, SfConfig::EMAIL_BTN}) {
    if (Item* item = Find(key)) AddGift(*item);
  }
  ShowGift();
}

// Centred on its board.
CornerButtons::Item CornerButtons::NewButton(const Button& config) {
  Item item{&config, MakeRef<Container>(), {}, {}, {}};
  const double s = board_.stage.s;
  const auto picture = board_.NewImage(config.className);
  picture->SetScale(s);
  const double width = picture->width(), height = picture->height();
  picture->SetPosition(-width / 2, -height / 2);
  item.node->name = config.key;
  item.node->Add(picture);
  item.node->SetPosition(board_.stage.width - config.spacex * s - width / 2,
                         board_.stage.height - config.spacey * s - height / 2);
  AddBadge(item);
  return item;
}

void CornerButtons::AddBadge(Item& item) {
  const Badge kind = item.config->cornerIcon;
  if (kind == Badge::None) return;
  item.badge = MakeRef<Container>();
  item.badge->name = "cIcon";
  const auto sign = board_.NewImage(kind == Badge::Count ? "tipdi" : "tipnew");
  item.badge->Add(sign);
  if (kind == Badge::Count) {
    item.count = NewLine(25, 25, 24, "青铃兄弟小白");
    item.count->SetAlign(HAlign::Centre);
    item.count->SetPosition(sign->width() - 29, 5);
    item.badge->Add(item.count);
  }
  item.badge->SetScale(board_.stage.s);
  item.badge->SetY(PictureOf(*item.node)->y());
  item.badge->SetVisible(false);
  item.node->Add(item.badge);
}

void CornerButtons::AddGift(Item& item) {
  constexpr double kRight = 10, kUp = 66;  // from the middle
  const double s = board_.stage.s;
  item.gift = board_.NewImage("tipgift");
  item.gift->name = "gift";
  item.gift->SetScale(s);
  item.gift->SetPosition(kRight * s, -kUp * s);
  item.node->Add(item.gift);
}

void CornerButtons::ShowGift() {
  const Item *more = Find(SfConfig::MORE_BTN), *mail = Find(SfConfig::EMAIL_BTN);
  if (!more || !mail || !more->gift) return;
  const bool shows = board_.maker.game.badges.hasGifts() && !mail->isKeep;
  mail->gift->SetVisible(shows);
  more->gift->SetVisible(shows && !isOpen());
}

CornerButtons::Item* CornerButtons::Find(std::string_view key) {
  for (auto* items : {&buttons_, &menu_}) {
    for (Item& item : *items) {
      if (item.config->key == key) return &item;
    }
  }
  return nullptr;
}

void CornerButtons::refreshCornerIcon(std::string_view key, int num) {
  Item* item = Find(key);
  if (!item || !item->badge) return;
  item->badge->SetVisible(num > 0);
  if (!item->count) return;
  if (num > 0) item->count->SetText(num > kMostCount ? "9+" : std::to_string(num));
  Keep(*item);
  ShowGift();
}

// Letters that wait, and the tutorial, show a button without the menu.
void CornerButtons::Keep(Item& item) {
  const bool keeps = item.config->key == pointedAt_ || (item.count && item.badge->visible());
  if (item.isKeep == keeps) return;
  item.isKeep = keeps;
  if (isOpen()) return;
  platform::draw2d::Tween::KillTweensOf(item.node);  // it may be on its way home
  board_.areas.SetClick(item.config->key, keeps);
  item.node->SetAlpha(keeps ? 1 : 0);
  const Point at = keeps ? item.target : item.home;
  item.node->SetPosition(at.x, at.y);
  item.node->Snap();
}

void CornerButtons::PointAt(std::string_view key) {
  if (key == pointedAt_) return;
  pointedAt_ = key;
  for (Item& item : menu_) Keep(item);
}

// ---- The menu

void CornerButtons::AddMenu(Point home) {
  const StageSize& stage = board_.stage;
  board_.areas.Set(kCatcher, {.eventArea = {0, 0, stage.width, stage.height},
                              .pow = HitArea::kRest,
                              .isClick = false});
  veil_ = MakeRef<platform::draw2d::Quad>(stage.width, stage.height, kInk);
  veil_->touchable = false;
  veil_->SetAlpha(0);
  board_.top().AddAt(veil_, board_.top().indexOf(Find(SfConfig::MORE_BTN)->node.get()));
  for (const Button& config : SfConfig::moreBtnConfig) {
    if (board_.data.isHidden(config.key)) continue;
    Item& item = menu_.emplace_back(NewButton(config));
    item.target = {item.node->x(), item.node->y()};
    item.home = home;
    item.canClick = board_.data.HandleBtnState(config.key) != HouseData::kLocked;
    board_.top().Add(item.node);
    const Rect picture = PictureOf(*item.node)->Bounds();
    Rect area = picture;
    area.height += config.spacey * stage.s;
    board_.areas.Set(config.key, {.obj = item.node,
                                  .eventArea = area,
                                  .picture = picture,
                                  .isClick = false,
                                  .isScale = true});
    item.node->SetPosition(home.x, home.y);
    item.node->SetAlpha(0);
  }
}

bool CornerButtons::canClick(std::string_view key) const {
  const Item* item = const_cast<CornerButtons*>(this)->Find(key);
  return item && item->canClick;
}

bool CornerButtons::OnMore() {
  if (isOpen()) {
    HideMoreBtns();
    return false;
  }
  Darken(true);
  for (Item& item : menu_) {
    if (!item.isKeep) Fly(item, true);
  }
  return true;
}

void CornerButtons::HideMoreBtns() {
  PointAt("");
  if (!isOpen()) return;
  Darken(false);
  for (Item& item : menu_) {
    if (!item.isKeep) Fly(item, false);
  }
}

void CornerButtons::Darken(bool on) {
  board_.areas.SetClick(kCatcher, on);
  ShowGift();
  veiling_ = board_.Move(veil_, SfConfig::kMoreBtnTime, {{"alpha", on ? kVeil : 0}});
}

void CornerButtons::Fly(Item& item, bool out) {
  const Point to = out ? item.target : item.home;
  board_.areas.SetClick(item.config->key, out);
  flying_ = scope_.Own(board_.Move(
      item.node, SfConfig::kMoreBtnTime,
      {{"x", to.x}, {"y", to.y}, {"alpha", !out ? 0 : item.canClick ? 1 : kLocked}}));
}

// ---- Behind other screens

void CornerButtons::SetAlpha(double alpha) {
  for (const Item& item : buttons_) item.node->SetAlpha(alpha);
  for (const Item& item : menu_) {
    if (item.isKeep) item.node->SetAlpha(alpha);
  }
}

bool CornerButtons::isSeen() const { return !buttons_.empty() && buttons_.back().node->alpha() > 0; }

void CornerButtons::disposeAll() {
  pointedAt_.clear();
  scope_.Clear();
  veiling_.Cancel();
  if (veil_) veil_->Dispose();
  veil_.reset();
  for (auto* items : {&buttons_, &menu_}) {
    for (const Item& item : *items) item.node->Dispose();
    items->clear();
  }
}

}  // namespace hub
