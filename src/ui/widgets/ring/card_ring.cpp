#include "ui/widgets/ring/card_ring.h"

#include <algorithm>
#include <cmath>

#include "base/numbers/rounding.h"
#include "ui/pictures/sl_sound_manager.h"
#include "ui/widgets/ring/sl_card_math.h"

namespace ui {

namespace {

constexpr const char* kPageSound = "res/sound/pageChange.mp3";

}  // namespace

void CardRing::Init(double cardWidth, double cardHeight, int slots) {
  cardWidth_ = cardWidth;
  cardHeight_ = cardHeight;
  slots_ = slots;
}

void CardRing::Dispose() {
  for (const auto& display : displays_) {
    Strip(*display);
    display->Dispose();
  }
  displays_.clear();
  placed_.clear();
  ClearCards();
  decorations_.clear();
  Container::Dispose();
}

// ---- The path

void CardRing::SetCardsData(std::vector<CardPath::Slot> slots,
                            std::optional<CardPath::Forward> forward) {
  if (slots.empty()) return;
  startX = slots.front().x, startY = slots.front().y;
  endX = slots.back().x, endY = slots.back().y;
  for (CardPath::Slot& slot : slots) {
    for (auto& [vertex, x, y] : slot.transform) {
      if (x < 0) x += cardWidth_;
      if (y < 0) y += cardHeight_;
    }
  }
  const CardPath::Forward first{slots.front().scale, slots.front().alpha};
  path_.Set(std::move(slots), forward.value_or(first));
}

void CardRing::AddCardTransform(int vertex, const Value& startX, const Value& endX,
                                const Value& startY, const Value& endY) {
  const auto number = [this](const Value& value, double size) {
    if (value.text() == "width") return cardWidth_;
    if (value.text() == "height") return cardHeight_;
    const double place = value.numberOr(0);
    return place < 0 ? place + size : place;
  };
  DelCardTransform(vertex);
  ways_.push_back({vertex,
                   {number(startX, cardWidth_), number(startY, cardHeight_)},
                   {number(endX, cardWidth_), number(endY, cardHeight_)}});
}

void CardRing::DelCardTransform(int vertex) {
  std::erase_if(ways_, [&](const Way& way) { return way.vertex == vertex; });
}

// The corners of a slot's own go before those of the whole way.
std::span<const CardCorner> CardRing::CornersIn(int slot, double transformScale) {
  if (path_.bends()) return path_[slot].transform;
  corners_.clear();
  for (const auto& [vertex, start, end] : ways_) {
    const Point at = start + (end - start) * transformScale;
    corners_.push_back({vertex, at.x, at.y});
  }
  return corners_;
}

// ---- Cards

void CardRing::AddCard(const std::string& name, const SLScrollDataItem::TextureData& picture,
                       int pow, const SLScrollDataItem::ClickCall& clickCall,
                       const Value& parameter) {
  const auto card = base::MakeRef<SLScrollDataItem>(maker_, name, pow < 0 ? nextPow_++ : pow);
  card->SetTextureData(picture);
  card->clickcallParam = parameter;
  card->clickCall = clickCall;
  if (!clickCall) {
    card->clickCall = {this,
                       [this](const std::string& name, const Value&) { clickCardcall(name); }};
  }
  cards_.push_back(card);
}

Ref<SLScrollDataItem> CardRing::Find(Text name) const {
  const auto card = std::ranges::find(cards_, name, [](const auto& each) { return each->name; });
  return card == cards_.end() ? nullptr : *card;
}

void CardRing::ResetCard(Text name, const SLScrollDataItem::TextureData& picture) {
  if (const auto card = Find(name)) card->SetTextureData(picture);
}

void CardRing::DelCard(Text name) { std::erase(cards_, Find(name)); }

void CardRing::DelCards(std::span<const std::string> names) {
  for (const std::string& name : names) DelCard(name);
}

void CardRing::ClearCards() {
  cards_.clear();
  nextPow_ = 0;
}

Ref<SLScrollDataItem> CardRing::SelectedCard() const {
  int index = base::Cut(front_ + resetFirstIndex);
  if (circle && !cards_.empty()) index %= cards();
  return index >= 0 && index < cards() ? cards_[std::size_t(index)] : nullptr;
}

// ---- What lies on the cards

void CardRing::AddCardDisplay(const std::string& card, const Ref<Node>& node, double x, double y,
                              int childIndex, bool warp) {
  if (node) decorations_[card].push_back({node, x, y, childIndex, warp});
}

void CardRing::RemoveCardDisplay(Text card, const Ref<Node>& node) {
  const auto found = decorations_.find(card);
  if (found == decorations_.end()) return;
  const auto display = DisplayOf(Find(card));
  std::erase_if(found->second, [&](const Decoration& each) {
    if (node && each.node != node) return false;
    if (display) display->removeChild(each.node);
    return true;
  });
}

void CardRing::Decorate(SLScrollCardItem& display) {
  const auto found = decorations_.find(display.nowShowCardData()->name);
  if (found == decorations_.end()) return;
  for (const auto& [node, x, y, childIndex, warp] : found->second) {
    if (node->parent() != &display) display.AddDisplay(node, x, y, childIndex, warp);
  }
}

void CardRing::Strip(SLScrollCardItem& display) {
  if (!display.nowShowCardData()) return;
  const auto found = decorations_.find(display.nowShowCardData()->name);
  if (found == decorations_.end()) return;
  for (const Decoration& each : found->second) display.removeChild(each.node);
}

void CardRing::SetCardProperty(Text card, Text property, const Value& value) {
  if (const auto display = DisplayOf(Find(card))) display->SetProperty(property, value);
}

void CardRing::SetCardPicShow(bool on) {
  if (on == picturesShow_) return;
  picturesShow_ = on;
  for (const auto& card : cards_) card->isCanShowPic = on;
  for (const auto& display : displays_) {
    const auto card = display->nowShowCardData();
    if (!card) continue;
    display->ShowTexture();
    card->SetNowShowState(true);
  }
  RefreshShowCards();
}

// ---- Placing

void CardRing::SetFirstCardIndex(double index) {
  front_ = base::RoundTo(index, 2);
  if (circle) return;
  const double first = -resetFirstIndex - 0.5;
  front_ = std::clamp(front_, first, std::max(first, cards() - resetFirstIndex - 0.5));
}

double CardRing::phi() const { return base::RoundTo(front_ - std::floor(front_), 2); }

void CardRing::RefreshShowCards() {
  if (!begun_ && !cards_.empty()) Begin();
  if (circle && front_ < 0) front_ += cards();
  if (circle && !path_.empty()) front_ = base::RoundTo(std::fmod(front_, path_.count()), 2);
  TurnPage();
  FillSlots();
  FreeDisplays();
  for (std::size_t i = 0; i < placed_.size(); ++i) Place(placed_[i], int(i));
}

void CardRing::Begin() {
  begun_ = true;
  std::ranges::stable_sort(cards_, {}, [](const auto& card) { return card->defaultPow; });
  if (path_.empty()) {
    const auto numbers = [this](double from, double to) {
      return SLCardMath::GetCenterNumList(from, to, slots_);
    };
    const auto xs = numbers(startX, endX), ys = numbers(startY, endY);
    const auto scales = numbers(startScale, endScale), alphas = numbers(startAlpha, endAlpha);
    std::vector<CardPath::Slot> slots;
    for (std::size_t i = 0; i < xs.size(); ++i)
      slots.push_back({xs[i], ys[i], scales[i], alphas[i]});
    path_.Set(std::move(slots), {});
  }
  path_.SetExit(cardWidth_, cardHeight_);
}

void CardRing::TurnPage() {
  if (cards_.empty()) return;
  const int index = base::RoundInt(front_) % path_.count();
  if (std::exchange(lastFirstIndex_, index) != index) maker_.sounds.PlaySound(kPageSound);
}

// In the order in which they are drawn.
void CardRing::FillSlots() {
  placed_.clear();
  int card = std::max(0, base::FloorInt(front_));
  for (int slot = 0; slot < path_.count() && card < cards(); ++slot) {
    if (front_ + slot < 0) continue;
    placed_.push_back({slot, cards_[std::size_t(card)]});
    ++card;
    if (circle) card %= path_.count();
  }
  std::ranges::sort(placed_, {}, [this](const Placed& each) {
    return std::pair(*path_[each.slot].pow, each.slot);
  });
}

Ref<SLScrollCardItem> CardRing::DisplayOf(const Ref<SLScrollDataItem>& card) const {
  for (const auto& display : displays_) {
    if (card && display->nowShowCardData() == card) return display;
  }
  return nullptr;
}

void CardRing::FreeDisplays() {
  for (const auto& display : displays_) {
    const auto& card = display->nowShowCardData();
    if (!card || std::ranges::find(placed_, card, &Placed::card) != placed_.end()) continue;
    Strip(*display);
    display->SetNowShowCardData(nullptr);
    display->RemoveFromParent();
  }
}

Ref<SLScrollCardItem> CardRing::FreeDisplay() {
  for (const auto& display : displays_) {
    if (!display->nowShowCardData()) return display;
  }
  return displays_.emplace_back(
      base::MakeRef<SLScrollCardItem>(maker_, cardWidth_, cardHeight_, cardBackColor));
}

// A display stays with its card for as long as the card shows, so that it glides.
void CardRing::Place(const Placed& placed, int index) {
  const auto shown = DisplayOf(placed.card);
  const auto display = shown ? shown : FreeDisplay();
  display->SetNowShowCardData(placed.card);
  display->slot = placed.slot;
  Decorate(*display);
  const SLCardShowData look = path_.At(placed.slot, phi(), circle);
  display->SetAlpha(look.alpha);
  display->SetScale(look.scale);
  display->Bend(CornersIn(placed.slot, look.transformScale));
  display->SetPosition(look.centre.x - display->width() / 2, look.centre.y - display->height() / 2);
  AddAt(display, index);
}

// ---- Where they stand

Ref<SLScrollCardItem> CardRing::DisplayAt(Point own) const {
  for (int i = count(); i-- > 0;) {
    const auto display = at(i).as<SLScrollCardItem>();
    const Rect area{display->x(), display->y(), display->width(), display->height()};
    if (area.Contains(own)) return display;
  }
  return nullptr;
}

Point CardRing::Offset() const {
  Point least{99999, 99999}, corner;
  for (const auto& display : displays_) {
    display->GetMinXY(true);
    if (display->x() <= least.x) {
      least.x = display->x();
      corner.x = display->x() + display->minX * display->scaleX();
    }
    if (display->y() <= least.y) {
      least.y = display->y();
      corner.y = display->y() + display->minY * display->scaleY();
    }
  }
  return corner;
}

}  // namespace ui
