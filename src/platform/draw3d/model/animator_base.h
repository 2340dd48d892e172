// animator_base.h
// Something that runs by itself from `Start` to `Stop`, also while the fight is paused: the clips
// of a hub hero, the layers of an effect. All running animators of the program stand in one row,
// which the view advances at the end of each frame.
#pragma once

#include "base/events/event.h"

namespace platform::draw3d {

using base::Ref;

class AnimatorBase : public base::Dispatcher {
 public:
  AnimatorBase() = default;
  ~AnimatorBase() override;

  std::string name;
  double speed = 1;
  bool automatic = true;  // false: whoever owns it sets its time

  // Starting one that runs changes nothing; else it dispatches "start". It moves first in the frame
  // after this one, so its beginning is seen.
  void Start();
  void Stop();
  bool running() const { return running_; }

  // A frame has passed.
  static void AdvanceAll(double ms);

 protected:
  // The time to go on by, with `speed` in it.
  virtual void Update(double ms) = 0;

 private:
  bool running_ = false;
  bool justStarted_ = false;
};

}  // namespace platform::draw3d
