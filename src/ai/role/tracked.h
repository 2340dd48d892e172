// tracked.h
// A value that is looked at once a tick, with the tick of its last change and how long it has
// stood.
#pragma once

#include <utility>

namespace ai {

template <class T>
struct Tracked {
  T value{};
  T past{};  // before the last change
  int start = 0;
  int lastTime = 0;  // ticks without a change
  bool changed = false;

  // The first look counts as a change.
  template <class New>
  void Look(const New& now, int tick, bool isFirst) {
    changed = isFirst || !(value == now);
    if (!changed) {
      ++lastTime;
      return;
    }
    past = isFirst ? T{} : std::exchange(value, T{});
    value = now;
    start = tick;
    lastTime = 0;
  }
};

}  // namespace ai
