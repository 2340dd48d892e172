// pointer.h
// Mouse and fingers as one kind of event. Each finger, and the left mouse button, takes the lowest
// free number as its id. A pressed mouse stays captured: moves and the release come from outside
// the window too.
#pragma once

#include <map>
#include <set>

#include "base/events/event.h"
#include "base/time/clock.h"
#include "platform/app/picture/surface.h"

namespace platform::app {

struct DeviceFacts;

// Hover: the mouse moves without a button. Cancelled: the finger was taken away by something else,
// as by a call: whoever holds it lets go, and nobody takes it for a tap.
enum class PointerPhase { Began, Moved, Ended, Hover, Cancelled };

// Positions are whole numbers. Nobody multiplies by the game scale: both spaces are there.
struct PointerEvent : base::Event {
  PointerEvent(PointerPhase phase, int id) : Event("pointer"), phase(phase), id(id) {}

  bool ends() const { return phase == PointerPhase::Ended || phase == PointerPhase::Cancelled; }
  // An end goes on to all: whoever has heard of the beginning learns that the finger has left.
  void Stop() { stopped = !ends(); }
  // Keeps this finger out of the GPU stages until it ends; called at `Began` by stick and buttons.
  void Claim() { claimed = true; }

  PointerPhase phase;
  int id;
  SurfacePoint surface;
  GamePoint game;
  double time = 0;  // ms of the clock
  bool claimed = false;
};

// The way of one event through the program. `Stop()` ends it at once, at any step, unless it is the
// end of a touch. A pointer whose `Began` was stopped still moves and ends: listeners ignore ids
// that they do not know.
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
  Pointers(const base::Clock& clock, const Surface& surface, const DeviceFacts& facts)
      : clock_(clock), surface_(surface), facts_(facts) {}

  using Dispatcher::Listen;
  base::Handle<> Listen(PointerStep step, base::Callback<PointerEvent&> listener, int priority = 0);

  // The last position of any pointer.
  SurfacePoint position() const { return position_; }
  GamePoint gamePosition() const;
  bool down(int id = 0) const { return down_.contains(id); }
  // Down and still for half a second, as a thumb or palm at the edge; trembling is rest.
  bool rests(int id) const;

  // What the window, or a test, tells.
  void Press(int id, SurfacePoint at);
  void Move(int id, SurfacePoint at);  // hovers when the pointer is not down
  void Release(int id, SurfacePoint at);
  void CancelAll();  // the window has lost the focus
  void Leave();
  void Wheel(double notches);

 private:
  struct Finger {
    SurfacePoint at;
    SurfacePoint still;  // it has hardly moved from here
    double since;        // ms of the clock
  };
  void End(PointerPhase phase, int id, SurfacePoint at);
  void Send(PointerPhase phase, int id, SurfacePoint at);

  const base::Clock& clock_;
  const Surface& surface_;
  const DeviceFacts& facts_;
  SurfacePoint position_;
  std::map<int, Finger> down_;
  std::set<int> claimed_;
};

}  // namespace platform::app
