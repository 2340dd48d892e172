// sl_scroll_card_area.h
// The ring of cards in the middle of the hub: a swipe turns it by one card, a tap on a card brings
// it to the front, one on the card in front opens it.
//
//   ring->Init(278, 450, 5, true);
//   ring->circle = true;
//   ring->resetFirstIndex = 1;
//   ring->AddCard("bag", {.texture = picture, .width = 278, .height = 450});
//   ring->SetCardsData(slots);
//   ring->RefreshShowCards();
//   ring->SetCardPicShow();
//
// It hears the touches of its whole stage. Ways of a finger are counted in its own units, so the
// cards stay under the finger in every window.
#pragma once

#include "platform/draw2d/tree/touch.h"
#include "ui/widgets/ring/card_ring.h"

namespace ui {

class SLScrollCardArea : public CardRing {
 public:
  static constexpr int VERTICAL = 1, HORIZONTAL = 2;

  using CardRing::CardRing;

  // `autoFit`: it comes to rest only on whole cards.
  void Init(double cardWidth, double cardHeight, int slots, bool autoFit = false);

  int careDirection = -1;         // the way of drags; -1: that of the path
  bool moveOnceOneCard = false;   // it does not coast when a finger lets go
  double toleranceNum = 10;       // a finger that moves less taps
  std::optional<Rect> eventArea;  // where touches begin, in surface units; none: everywhere
  double MoveStartSpeed = 0.2;    // cards a frame, when it turns by itself
  Point gameScale{1, 1};          // kept for those who set it; places are told without it

  base::Callback<> startMoveCall;  // once for each touch
  // The name of the selected card, when the ring has come to rest.
  base::Callback<const std::string&> moveEndCall;
  // Dragged across its way: -1 to the left or upwards, 1 to the other side.
  base::Callback<int> noDirectionCall;

  void SetEventState(bool on);
  // Turns until the card of this index stands in the first slot. `direction` is the way round: 1 to
  // higher indices, -1 to lower ones, 0 the direct one.
  void MoveNowshowToValue(int target, bool animated = true, int direction = 0);

  // Where the selected card is seen, in surface units; none while the ring turns by itself.
  std::optional<Rect> GetCardArea() const;
  static int GetDirection(double x1, double y1, double x2, double y2);

  void Dispose() override;

 protected:
  void OnAdded() override;
  void OnRemoved() override;

 private:
  struct Finger {
    int id;
    Point start, now;     // surface units
    double began;         // ms
    double index;         // the front index at that time
    int slot;             // where it came down, or that of the selected card
    int direction = 0;    // of this drag, once it is known
    double oneCard = -1;  // the way that turns the ring by one card; -1: not measured yet
    std::optional<Point> sample, formerSample;  // own units, of the last two frames
  };
  struct Momentum {
    double start, speed;  // cards a frame
    int frame = 0, direction;
  };
  struct Turn {
    double at;
    int target, direction;
  };

  void OnTouches(base::Event& event);
  void OnTouch(const platform::draw2d::Touch& touch);
  void Begin(const platform::draw2d::Touch& touch);
  void Drag();
  void LetGo(double time);
  void Lose();  // the finger, and nothing is tapped
  double WayOfOneCard(bool back) const;
  void Tap(Point own);
  void Rest();
  Point Moved() const;

  void OnFrame();
  void Sample();
  void SetMomentum();
  void Coast();
  void TurnOn();

  void TellStart();
  void TellEnd();

  bool autoFit_ = false, takesTouches_ = true;
  std::optional<Finger> finger_;
  std::optional<Momentum> momentum_;
  std::optional<Turn> turn_;
  bool startTold_ = false;  // since the last touch began
  bool owesEnd_ = false;    // the cards were dragged, and nobody has heard yet where they rest
  base::Scope touches_;
};

}  // namespace ui
