// feature_cards.h
// The ring of cards that lead to the main features. It grows dim when nobody uses it. A locked card
// is dark, one that was never opened says "NEW", and the one in front shines when it is open.
#pragma once

#include "hub/site.h"
#include "hub/sf_config.h"
#include "ui/widgets/ring/sl_scroll_card_area.h"

namespace hub {

class FeatureCards : public base::Counted {
 public:
  // What it tells: the card in front was chosen; the ring stands still again.
  base::Callback<const std::string&> onChoose;
  base::Callback<> onSettled;
  // Somebody waits for it to stand still: it stays bright.
  std::function<bool()> isAwaited = [] { return false; };

  explicit FeatureCards(Site& place) : place_(place) {}

  void Init();  // all other calls may come before it
  void disposeAll();

  void Show(int card);  // its place in `scrollBtnConfig`
  void SetVisible(bool on);
  // Both must be on: the screen is in front, and no menu lies over the ring.
  void SetTouchable(bool on);
  void SetCovered(bool on);
  // The screen is back.
  void Wake();

  bool isUnlocked(std::string_view key) const { return StateOf(key) != HouseData::kLocked; }
  // Where the card in front is seen; none while the ring turns.
  std::optional<Rect> GetCardArea() const;

 private:
  struct Card {
    Ref<Image> fresh, mask, light;
    HouseData::Open state = HouseData::kLocked;
  };
  void AddCard(const SfConfig::Card& config);
  void setScrollPicsState(const std::string& key);
  HouseData::Open StateOf(std::string_view key) const;
  int inFront() const { return shown_.size() > 1; }  // of those that show, at the start

  void ClickCardcall(const std::string& key);
  void StartMoveCall();
  void MoveEndCall(const std::string& key);
  void Glow(std::string_view key);  // "": none
  void DimLater();
  void CardScrollAlpha(bool bright);
  void SetEventState();

  Site& place_;
  std::vector<const SfConfig::Card*> shown_;  // in the order of the ring
  Ref<ui::SLScrollCardArea> cardScroll_;
  std::map<std::string, Card, std::less<>> cardsDisObj_;
  std::string cardScrollKey_;  // the card in front; "" while the ring turns
  Point cardScrollPos_;        // where it stands when it is bright
  bool touchable_ = true, covered_ = false;
  base::TimerHandle dim_;
  base::Handle<> fade_;
};

}  // namespace hub
