// pointer.h
// Mouse and fingers as one kind of event. The left mouse button and the first finger are id 0,
// further fingers take the lowest free number. A pressed mouse stays captured: moves and the
// release come from outside the window too.
#pragma once

#include <map>
#include <set>

#include "base/events/event.h"
#include "base/time/clock.h"
#include "platform/app/picture/surface.h"

namespace platform::app {

enum class PointerPhase { Began, Moved, Ended, Hover };  // hover: the mouse moves without a button

// Positions are whole numbers. Nobody multiplies by the game scale: both spaces are there.
struct PointerEvent : base::Event {
  PointerEvent(PointerPhase phase, int id) : Event("pointer"), phase(phase), id(id) {}

  // Keeps this finger out of the GPU stages until it ends; called at `Began` by stick and buttons.
  void Claim() { claimed = true; }

  PointerPhase phase;
  int id;
  SurfacePoint surface;
  GamePoint game;
  double time = 0;  // ms of the clock
  bool claimed = false;
};

// The way of one event through the program. `Stop()` ends it at once, at any step. A pointer whose
// `Began` was stopped still moves and ends: listeners ignore ids that they do not know.
enum class PointerStep {
  First,         // before everything else
  ClassicNodes,  // the classic node under the pointer, then its parents: one listener
  Classic,       // listeners of the classic stage, by falling priority
  MainStage,     // the GPU stages do not cover each other
  BaseStage,
  HouseStage,
};

// Dispatches also "wheel" (data: notches, positive = away from the user) and "left" (the mouse has
// left the window with no button down).
class Pointers : public base::Dispatcher {
 public:
  Pointers(const base::Clock& clock, const Surface& surface) : clock_(clock), surface_(surface) {}

  using Dispatcher::Listen;
  base::Handle<> Listen(PointerStep step, base::Callback<PointerEvent&> listener, int priority = 0);

  // The last position of any pointer.
  SurfacePoint position() const { return position_; }
  GamePoint gamePosition() const;
  bool down(int id = 0) const { return down_.contains(id); }

  // What the window, or a test, tells.
  void Press(int id, SurfacePoint at);
  void Move(int id, SurfacePoint at);  // hovers when the pointer is not down
  void Release(int id, SurfacePoint at);
  void ReleaseAll();  // at their last positions: the window has lost the focus
  void Leave();
  void Wheel(double notches);

 private:
  void Send(PointerPhase phase, int id, SurfacePoint at);

  const base::Clock& clock_;
  const Surface& surface_;
  SurfacePoint position_;
  std::map<int, SurfacePoint> down_;
  std::set<int> claimed_;
};

}  // namespace platform::app
