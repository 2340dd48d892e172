// click_manager.h
// The raw touch points, whatever lies beneath them: where they are and how far the first two are
// apart. Used for pinching and for taps beside a pop-up. Who rests when another comes is left out
// until he moves again.
#pragma once

#include <set>
#include <string_view>
#include <vector>

#include "platform/app/input/pointer.h"

namespace device {

struct Click {
  std::string_view type;  // one of the three texts below
  int x = 0, y = 0;       // the point, or the middle between the first two; game units
  double distance = 0;    // between the first two, else 0
  double closer = 0;      // how far each of these two has come towards the other, at least
};

class ClickManager : public base::Counted {
 public:
  static constexpr std::string_view EvtBegin = "CLICK_BEGIN";  // also: one of several was lifted
  static constexpr std::string_view EvtMove = "CLICK_MOVE";
  static constexpr std::string_view EvtEnd = "CLICK_END";  // the last one was lifted
  using Handler = base::Callback<const Click&>;

  explicit ClickManager(platform::app::Pointers& pointers) : pointers_(pointers) {}

  // Starts tracking; a second call does nothing.
  void Init();
  // In order of registration. A known handler is only enabled again, at its old place.
  void AddHandler(const Handler& handler);
  void DltHandler(const Handler& handler);
  bool HasHandler(const Handler& handler) const;  // also when disabled

 private:
  struct Point {
    int id, x, y;
    int fromX = x, fromY = y;  // where it was when a finger last came or went
  };
  struct Entry {
    Handler handler;
    bool enabled;
  };
  void OnPointer(platform::app::PointerEvent& event);
  bool Comes(const platform::app::PointerEvent& event) const;
  void Take(Point finger);
  void Tell(std::string_view type, Point last);
  static double Approach(const Point& one, const Point& other);

  platform::app::Pointers& pointers_;
  base::Handle<> listener_;
  std::vector<Point> points_;  // in order of arrival
  std::set<int> resting_;      // the others that are down
  std::vector<Entry> handlers_;
};

}  // namespace device
