// animation_clock.h
// Moves tweens, frame clips and particles on, once a frame. Each stage has one; the application has
// one more, for things that stand on no stage, which moves just before them.
#pragma once

#include <vector>

#include "base/ref.h"

namespace platform::draw2d {

class AnimationClock;

// Something that a clock moves on.
class Animated {
 public:
  virtual void Advance(double seconds) = 0;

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
  bool Contains(const Animated* animated) const;
  void Clear();

  void Advance(double seconds);

 private:
  struct Entry {
    base::Ref<base::Counted> keep;
    Animated* animated;
  };
  void Add(base::Ref<base::Counted> keep, Animated* animated);

  std::vector<Entry> entries_;
  int walking_ = 0;
};

}  // namespace platform::draw2d
