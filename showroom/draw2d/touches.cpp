// Fingers and the mouse: cards to drag and turn, a lock, and what the stage knows of each touch.
#include <fmt/format.h>

#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/texture/atlas.h"
#include "platform/draw2d/tree/image.h"
#include "platform/draw2d/tree/quad.h"
#include "platform/draw2d/tree/shape.h"
#include "platform/draw2d/tree/touch.h"
#include "platform/storage/files.h"
#include "showroom/sheet.h"

namespace showroom {
namespace {

using namespace platform::draw2d;

constexpr double kLockMs = 2000;

// Touches are handled at two levels: each card has a listener that moves it, and one listener on
// the root shows the state of all touches in the event.
class TouchPage : public Sheet {
 public:
  explicit TouchPage(platform::app::Application& app) : Sheet(app), timers_(app.time.timers) {
    Title(20, 16, "Drag the cards; more fingers take more cards");
    AddCards(app);
    AddLock();
    state_ = MakeRef<TextField>(1096, 110, "No touches", "", 18, 0xF5EBD7);
    state_->SetAlign(HAlign::Left, VAlign::Top);
    Add(state_, 20, 524);
    // The rings lie over everything and directly under the fingers. If they could be touched, they
    // would become the target in place of the card below.
    rings_->touchable = false;
    Add(rings_, 0, 0);
    scope.Own(stage->root->Listen(event::kTouch, {this, &TouchPage::ShowTouches}));
  }

 private:
  // Cards stand 210 apart and turn 6 degrees further each: x 180, 390, 600, 810 with -9, -3, 3, 9
  // degrees.
  void AddCards(platform::app::Application& app) {
    const auto hub = OpenAtlas(platform::storage::Files(app.time), "res/ui/hub");
    int place = 0;
    for (const char* name :
         {"card_FIGHT_BTN", "card_ROLE_BTN", "card_FUBEN_BTN", "card_ACTIVITY"}) {
      auto card = MakeRef<Image>(hub->Get(name));
      card->name = name;
      card->SetPivot(139, 225);
      card->SetScale(0.8);
      card->SetDegrees(-9 + 6 * place);
      // The step to the next place happens here, so the angle above must be set first.
      Add(card, 180 + 210 * place++, 280);
      scope.Own(card->Listen(event::kTouch, {this, &TouchPage::Drag}));
    }
  }

  // The card follows the touch that holds it.
  void Drag(base::Event& event) {
    const Ref<Node> card(static_cast<Node*>(event.target));
    for (const Touch& touch : TouchEvent::Of(event).touches) {
      // One event can carry several fingers; those on other cards are left to the listeners of
      // these cards.
      if (touch.target != card) continue;
      // Puts the card above all the others but still under the rings: with the rings at index 9,
      // it goes to 8.
      if (touch.phase == TouchPhase::Began) paper->SetIndex(card, paper->indexOf(rings_.get()) - 1);
      const bool held = !touch.ends() && touch.phase != TouchPhase::Hover;
      card->SetAlpha(held ? 0.8 : 1);
      if (touch.phase != TouchPhase::Moved) continue;
      // Both points are brought into the space of the paper, in which the card's position counts.
      // Adding the difference, not the point itself, keeps the card from jumping to the finger
      // when it is gripped off its pivot.
      const Point way = paper->ToLocal(touch.position) - paper->ToLocal(touch.previous);
      card->SetPosition(card->x() + way.x, card->y() + way.y);
    }
  }

  void AddLock() {
    auto button = MakeRef<Quad>(190, 60, 0xD6453D);
    Add(button, 926, 16);
    auto text = MakeRef<TextField>(190, 60, "Lock touches\nfor 2 seconds", "", 18, 0xFFFFFF);
    // Lets a press on the words reach the button that lies beneath them.
    text->touchable = false;
    Add(text, 926, 16);
    scope.Own(button->Listen(
        event::kTouch, {this, [this](base::Event& event) {
                          // Only the first touch of the event counts, and the lock starts when it
                          // is released.
                          if (TouchEvent::Of(event).touches.front().phase != TouchPhase::Ended)
                            return;
                          auto lock = scope.Own(stage->LockTouches("touch page"));
                          // The timer's callback holds its own handle to the lock; it is mutable
                          // because cancelling changes that handle.
                          scope.Own(timers_.After(kLockMs, [lock]() mutable { lock.Cancel(); }));
                        }}));
  }

  // Rings and text are rebuilt from nothing on each event, so no ring has to be matched with a
  // touch from before.
  void ShowTouches(base::Event& event) {
    rings_->DisposeAll();
    std::string lines;
    for (const Touch& touch : TouchEvent::Of(event).touches) {
      lines += fmt::format("{}  {}  at {:.0f}, {:.0f}  on {}\n", touch.id, TextOf(touch.phase),
                           touch.position.x, touch.position.y,
                           touch.target->name.empty() ? "the sheet" : touch.target->name);
      // A touch that ends still gets its line of text, but no ring.
      if (touch.ends()) continue;
      // The rings' container sits at 0, 0 of the paper, so a point of the paper can be used in it
      // unchanged.
      const Point at = paper->ToLocal(touch.position);
      auto ring = MakeRef<Shape>();
      ring->BeginFill(0xFFB545, touch.phase == TouchPhase::Hover ? 0.2 : 0.6).Circle({}, 30);
      ring->SetPosition(at.x, at.y);
      rings_->Add(ring);
    }
    state_->SetText(lines);
  }

  base::Timers& timers_;
  Ref<TextField> state_;
  const Ref<Container> rings_ = MakeRef<Container>();
};

const Page page("touches", "Fingers and the mouse on a stage",
                [](platform::app::Application& app) { return base::MakeRef<TouchPage>(app); });

}  // namespace
}  // namespace showroom
