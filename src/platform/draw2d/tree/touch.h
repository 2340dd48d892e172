// touch.h
// What nodes hear of fingers and the mouse.
//
// On a GPU stage: `event::kTouch` with all touches that are down, oldest first. It climbs from the
// node that was hit to the root, so a listener on the root hears every touch. A touch keeps its
// target until it ends. `Stop()` ends the whole pointer event, but for the end of a touch: that
// reaches all.
//
// A finger that has rested for a while, as a palm at the edge does, is cancelled by the next one.
// It stays in the list, behind those that count, until it is lifted.
//
//   node->Listen(event::kTouch, {this, [this](base::Event& event) {
//     const Touch& touch = TouchEvent::Of(event).touches.front();
//     if (touch.phase == TouchPhase::Ended) Choose();
//   }});
//
// On the classic layer: kPress, kRelease and kClick, climbing in the same way, and kOut.
#pragma once

#include <string_view>
#include <vector>

#include "platform/draw2d/tree/node.h"

namespace platform::draw2d {

namespace event {
inline const base::Name kTouch = "touch";      // TouchEvent
inline const base::Name kPress = "press";      // the others: PressEvent
inline const base::Name kRelease = "release";  // over the node, wherever it was pressed
inline const base::Name kOut = "out";          // the pointer has left the node
inline const base::Name kClick = "click";      // pressed and released on the node or its parts
}  // namespace event

// Cancelled: something else has taken the finger, as a lock, a call or a newer finger. Whatever it
// pressed is let go, and nobody takes it for a tap.
enum class TouchPhase { Began, Moved, Stationary, Ended, Hover, Cancelled };
// "began", "moved", "stationary", "ended", "hover", "cancelled", as data has them.
std::string_view TextOf(TouchPhase phase);

struct Touch {
  int id = 0;
  TouchPhase phase = TouchPhase::Began;
  Point position;  // in units of the stage
  Point previous;
  Ref<Node> target;
  double time = 0;      // ms of the clock
  bool keeps = false;   // it rests for a purpose: no other takes over
  bool passed = false;  // another has taken over: nobody hears of it any more

  bool ends() const { return phase == TouchPhase::Ended || phase == TouchPhase::Cancelled; }
};
using Touches = std::vector<Touch>;

struct TouchEvent : base::Event {
  explicit TouchEvent(const Touches& touches) : Event(event::kTouch), touches(touches) {}
  static const TouchEvent& Of(const base::Event& event) {
    return static_cast<const TouchEvent&>(event);
  }
  const Touches& touches;
};

struct PressEvent : base::Event {
  using Event::Event;
  static const PressEvent& Of(const base::Event& event) {
    return static_cast<const PressEvent&>(event);
  }
  int id = 0;     // of the pointer
  Ref<Node> hit;  // the topmost node there
  Point onStage;  // in units of the stage
  Point local;    // in the space of the node that listens
};

}  // namespace platform::draw2d
