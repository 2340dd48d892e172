// animation_clock.h
// Moves tweens, frame clips and particles on, once a frame. Each stage has one; the application has
// one more, for things that stand on no stage, which moves just before them.
#pragma once

#include <vector>

#include "base/life/ref.h"

namespace platform::draw2d {

class AnimationClock;

// Something that a clock moves on.
class Animated {
 public:
  virtual void Advance(double seconds) = 0;
  // It came to a clock, or left it (null).
  virtual void OnClock(AnimationClock* /*clock*/) {}

 protected:
  ~Animated() = default;
};

class AnimationClock {
 public:
  AnimationClock() = default;
  AnimationClock(const AnimationClock&) = delete;
  AnimationClock& operator=(const AnimationClock&) = delete;

  // The application's own.
  static AnimationClock& OfApplication();

  // The clock keeps it alive. Twice counts once; removing what is not there does nothing. Both may
  // be called while the clock moves on: what is added then starts with the next frame.
  template <class T>
  void Add(const base::Ref<T>& animated) {
    if (animated) Add(base::Ref<base::Counted>(animated), animated.get());
  }
  void Remove(const Animated* animated);
  template <class T>
  void Remove(const base::Ref<T>& animated) {
    Remove(animated.get());
  }
  bool Contains(const Animated* animated) const;
  template <class T>
  bool Contains(const base::Ref<T>& animated) const {
    return Contains(animated.get());
  }
  void Clear();

  void Advance(double seconds);

 private:
  struct Entry {
    base::Ref<base::Counted> keep;
    Animated* animated;  // null: removed
  };
  void Add(base::Ref<base::Counted> keep, Animated* animated);

  std::vector<Entry> entries_;
  bool advancing_ = false;
};

}  // namespace platform::draw2d
