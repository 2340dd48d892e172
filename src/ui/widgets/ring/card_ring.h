// card_ring.h
// Cards with names on a path of slots, placed for any front index: at 2 the third card stands in
// the first slot, at 2.5 it is half on its way to the next place. This is the ring at rest; see
// `SLScrollCardArea` for the hand that turns it.
#pragma once

#include <map>

#include "ui/widgets/ring/sl_scroll_card_item.h"

namespace ui {

class CardRing : public Container {
 public:
  explicit CardRing(SLUIMaker& maker) : maker_(maker) {}

  // For the first placement. Without `SetCardsData` the path leads from the start to the end.
  bool circle = false;                       // as many cards as slots, which go round
  int resetFirstIndex = 0;                   // the slot of the selected card
  std::uint32_t cardBackColor = 0xFFFFFFFF;  // of a card without its picture, 0xAARRGGBB
  double startX = 0, startY = 0, endX = 0, endY = 0;
  double startScale = 1, endScale = 0.5, startAlpha = 1, endAlpha = 0.5;
  void SetCardsData(std::vector<CardPath::Slot> slots,
                    std::optional<CardPath::Forward> forward = {});
  // Bends the cards on their way: where the corner `vertex` goes in the first and in the last slot.
  // Numbers, below 0 from the far edge, or "width" and "height" of the card.
  void AddCardTransform(int vertex, const Value& startX, const Value& endX, const Value& startY,
                        const Value& endY);
  void DelCardTransform(int vertex);

  // Cards. They stand in the order of `pow`, or else in that in which they came; those that come
  // after the first placement, behind the others.
  void AddCard(const std::string& name, const SLScrollDataItem::TextureData& picture = {},
               int pow = -1, const SLScrollDataItem::ClickCall& clickCall = {},
               const Value& parameter = {});
  void ResetCard(Text name, const SLScrollDataItem::TextureData& picture);
  void DelCard(Text name);
  void DelCards(std::span<const std::string> names);
  void ClearCards();
  base::Callback<const std::string&> clickCardcall;  // of cards without a callback of their own

  // Something that lies on a card, from the next placement on; see `SLScrollCardItem::AddDisplay`.
  // It stays its maker's.
  void AddCardDisplay(const std::string& card, const Ref<Node>& node, double x, double y,
                      int childIndex = 0, bool warp = false);
  void RemoveCardDisplay(Text card, const Ref<Node>& node = {});  // none: all of them
  // Of the node that shows the card, by the name of the property.
  void SetCardProperty(Text card, Text property, const Value& value);

  void RefreshShowCards();
  // Off at first; then no picture is loaded either.
  void SetCardPicShow(bool on = true);

  // The list index of the card in the first slot, to two decimals; `RefreshShowCards` shows it.
  double firstCardIndex() const { return front_; }
  void SetFirstCardIndex(double index);

  // The left and the upper edge of the cards, in the ring's units.
  double GetOffsetX() const { return Offset().x; }
  double GetOffsetY() const { return Offset().y; }

  void Dispose() override;

 protected:
  void Init(double cardWidth, double cardHeight, int slots);
  const CardPath& path() const { return path_; }  // empty before the first placement
  int cards() const { return int(cards_.size()); }
  // How far the cards are on their way to the slot before.
  double phi() const;
  Ref<SLScrollDataItem> SelectedCard() const;
  Ref<SLScrollCardItem> DisplayOf(const Ref<SLScrollDataItem>& card) const;
  Ref<SLScrollCardItem> DisplayAt(Point own) const;
  // The page has not been turned: no sound.
  void SetLastFirstIndex(int index) { lastFirstIndex_ = index; }

 private:
  struct Decoration {
    Ref<Node> node;
    double x, y;
    int childIndex;
    bool warp;
  };
  struct Way {  // of a corner
    int vertex;
    Point start, end;
  };
  struct Placed {
    int slot;
    Ref<SLScrollDataItem> card;
  };
  Ref<SLScrollDataItem> Find(Text card) const;
  void Begin();
  void TurnPage();
  void FillSlots();
  void FreeDisplays();
  void Place(const Placed& placed, int index);
  Ref<SLScrollCardItem> FreeDisplay();
  void Decorate(SLScrollCardItem& display);
  void Strip(SLScrollCardItem& display);
  std::span<const CardCorner> CornersIn(int slot, double transformScale);
  Point Offset() const;

  SLUIMaker& maker_;
  double cardWidth_ = 0, cardHeight_ = 0;
  int slots_ = 0;
  CardPath path_;
  std::vector<Way> ways_;
  std::vector<CardCorner> corners_;  // of the card that is placed at the moment

  std::vector<Ref<SLScrollDataItem>> cards_;
  int nextPow_ = 0;
  std::map<std::string, std::vector<Decoration>, std::less<>> decorations_;
  bool picturesShow_ = false;

  double front_ = 0;
  int lastFirstIndex_ = 0;
  bool begun_ = false;  // placed once
  std::vector<Placed> placed_;
  std::vector<Ref<SLScrollCardItem>> displays_;
};

}  // namespace ui
