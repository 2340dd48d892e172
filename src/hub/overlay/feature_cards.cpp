#include "hub/overlay/feature_cards.h"

namespace hub {

using ui::SLScrollCardArea;

namespace {

constexpr double kWidth = 278, kHeight = 450;
constexpr double kRingHeight = 440;  // with the shine of the card in front
constexpr double kDimAfterMs = 5000, kFadeTime = 0.5, kDim = 0.5, kSinks = 20;

// Slots of a ring of that many cards: one to the left, the one in front, one to the right, and the
// others behind them.
std::vector<ui::CardPath::Slot> SlotsFor(std::size_t cards) {
  std::vector<ui::CardPath::Slot> slots = {
      {130, 200, 0.6, 0.6, 2}, {300, 250, 0.8, 1, 3}, {470, 200, 0.6, 0.6, 2}};
  if (cards == 1) return {slots[1]};
  if (cards == 4) slots.push_back({300, 130, 0.5, 0.4, 1});
  if (cards > 4) slots.insert(slots.end(), {{380, 130, 0.5, 0.4, 1}, {220, 130, 0.5, 0.4, 1}});
  slots.resize(cards);
  return slots;
}

}  // namespace

void FeatureCards::Init() {
  for (const SfConfig::Card& config : SfConfig::scrollBtnConfig) {
    if (!place_.data.isHidden(config.key)) shown_.push_back(&config);
  }
  if (shown_.empty()) return;
  const auto& stage = place_.stage;
  cardScroll_ = MakeRef<SLScrollCardArea>(place_.maker);
  cardScroll_->Init(kWidth, kHeight, int(shown_.size()), true);
  cardScroll_->cardBackColor = 0;
  cardScroll_->circle = true;
  cardScroll_->resetFirstIndex = inFront();
  cardScroll_->careDirection = SLScrollCardArea::HORIZONTAL;
  cardScroll_->moveOnceOneCard = true;
  cardScroll_->clickCardcall = {this, &FeatureCards::ClickCardcall};
  cardScroll_->startMoveCall = {this, &FeatureCards::StartMoveCall};
  cardScroll_->moveEndCall = {this, &FeatureCards::MoveEndCall};
  for (const SfConfig::Card* config : shown_) AddCard(*config);
  cardScroll_->SetCardsData(SlotsFor(shown_.size()), ui::CardPath::Forward{0.5, 0.5});
  cardScroll_->RefreshShowCards();
  cardScroll_->SetCardPicShow();
  cardScroll_->SetScale(stage.s);
  cardScrollPos_ = {(stage.width - 345 * stage.sx) / 2, (stage.height - kRingHeight * stage.s) / 2};
  cardScroll_->SetPosition(cardScrollPos_.x, cardScrollPos_.y);
  place_.top().Add(cardScroll_);
  cardScroll_->eventArea = cardScroll_->Bounds();
  cardScrollKey_ = shown_[std::size_t(inFront())]->key;
  Glow(cardScrollKey_);
  SetEventState();
  DimLater();
}

void FeatureCards::AddCard(const SfConfig::Card& config) {
  const std::string key(config.key);
  cardScroll_->AddCard(
      key, {.texture = place_.picture(config.className[0]), .width = kWidth, .height = kHeight});
  const auto add = [&](std::string_view picture, int place, bool whole) {
    const auto image = place_.NewImage(picture);
    if (whole) {
      image->SetWidth(kWidth);
      image->SetHeight(kHeight);
    }
    cardScroll_->AddCardDisplay(key, image, 0, 0, place);
    return image;
  };
  add(config.className[1], 0, true);
  add(config.className[2], 0, false);
  Card& card = cardsDisObj_[key];
  card.fresh = add("NEW", 0, false);
  card.mask = add("cardhei", 0, true);
  card.light = add("lightBlue", -1, true);
  card.light->SetVisible(false);
  setScrollPicsState(key);
}

void FeatureCards::setScrollPicsState(const std::string& key) {
  Card& card = cardsDisObj_[key];
  card.state = place_.data.HandleBtnState(key);
  card.fresh->SetVisible(card.state == HouseData::kNew);
  card.mask->SetVisible(card.state == HouseData::kLocked);
}

HouseData::Open FeatureCards::StateOf(std::string_view key) const {
  const auto found = cardsDisObj_.find(key);
  return found == cardsDisObj_.end() ? HouseData::kLocked : found->second.state;
}

void FeatureCards::disposeAll() {
  dim_.Cancel();
  fade_.Cancel();
  if (cardScroll_) cardScroll_->Dispose();
  cardScroll_.reset();
  cardsDisObj_.clear();
  shown_.clear();
}

// ---- What the ring tells

void FeatureCards::ClickCardcall(const std::string& key) {
  cardScrollKey_ = key;
  if (!place_.data.isInFront()) return;
  CardScrollAlpha(true);
  MoveEndCall(key);
  place_.data.SetVisited(key);
  setScrollPicsState(key);
  if (!isUnlocked(key)) return place_.maker.game.AddMsg(place_.data.LockedText(key));
  onChoose(key);
}

void FeatureCards::StartMoveCall() {
  cardScrollKey_.clear();
  Glow("");
  CardScrollAlpha(true);
}

void FeatureCards::MoveEndCall(const std::string& key) {
  cardScrollKey_ = key;
  Glow(key);
  isAwaited() ? onSettled() : DimLater();
}

void FeatureCards::Glow(std::string_view key) {
  for (const auto& [each, card] : cardsDisObj_) {
    card.light->SetVisible(each == key && card.state == HouseData::kOpen);
  }
}

// ---- Bright and dim

// Not while a guide points at something: it may be the card in front.
void FeatureCards::DimLater() {
  dim_.Cancel();
  dim_ = place_.After(kDimAfterMs, {this, [this] {
                                      const bool isLed = place_.maker.game.slots.guide.isShown();
                                      isLed ? DimLater() : CardScrollAlpha(false);
                                    }});
}

void FeatureCards::CardScrollAlpha(bool bright) {
  dim_.Cancel();
  if (!cardScroll_) return;
  Glow(bright ? cardScrollKey_ : "");
  fade_.Cancel();
  cardScroll_->asLayer = true;  // dim ones hide each other, too
  fade_ = place_.Move(cardScroll_, kFadeTime,
                      {{"alpha", bright ? 1 : kDim},
                       {"x", cardScrollPos_.x},
                       {"y", cardScrollPos_.y + (bright ? 0 : kSinks)}});
}

void FeatureCards::Wake() {
  CardScrollAlpha(true);
  DimLater();
}

// ---- What others want of it

// The tutorial points at it as soon as it is in front, when dim ones would still be rising.
void FeatureCards::Show(int card) {
  if (!cardScroll_) return;
  cardScroll_->SetY(cardScrollPos_.y);
  CardScrollAlpha(true);
  // The ring counts by its first slot, which stands beside the one in front.
  const auto at = std::ranges::find(shown_, &SfConfig::scrollBtnConfig[card]);
  cardScroll_->MoveNowshowToValue(int(at - shown_.begin()) - inFront());
}

void FeatureCards::SetVisible(bool on) {
  if (cardScroll_) cardScroll_->SetVisible(on);
}

void FeatureCards::SetTouchable(bool on) {
  touchable_ = on;
  SetEventState();
}

void FeatureCards::SetCovered(bool on) {
  covered_ = on;
  SetEventState();
}

void FeatureCards::SetEventState() {
  if (cardScroll_) cardScroll_->SetEventState(touchable_ && !covered_);
}

// With its glow, if it has one.
std::optional<Rect> FeatureCards::GetCardArea() const {
  const auto area = cardScroll_ ? cardScroll_->GetCardArea() : std::nullopt;
  if (!area || StateOf(cardScrollKey_) == HouseData::kOpen) return area;
  constexpr double kGlow = 12;
  const double rim = kGlow * area->width / kWidth;
  return Rect{area->x + rim, area->y + rim, area->width - 2 * rim, area->height - 2 * rim};
}

}  // namespace hub
