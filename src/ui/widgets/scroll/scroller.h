// scroller.h
// Moves a list along one axis or both: with a finger, once a frame, and after it by steps of its
// own. What is drawn glides from step to step.
#pragma once

#include "base/time/time.h"
#include "platform/draw2d/geometry.h"
#include "ui/widgets/scroll/scroll_axis.h"

namespace ui {

class Scroller : public base::Counted {
 public:
  static constexpr int VERTICAL = 1, HORIZONTAL = 2;  // 3: both

  explicit Scroller(base::Time& time) : time_(time) {}

  int type() const { return type_; }
  void SetType(int type);  // throws for any other number
  bool scrolls(int type) const { return type_ & type; }
  ScrollAxis x, y;

  // After each step of an axis: how far the finger has come, or the speed of coasting.
  base::Callback<double> onMove;
  // The coasting of an axis has ended by itself.
  base::Callback<> onEnd;

  // Places in units of the list. The content stops where it is seen.
  void Press(platform::draw2d::Point finger);
  void Drag(platform::draw2d::Point finger);
  void Release();
  void Stop();
  bool coasts() const { return steps_.active(); }

  // Where the content is to be drawn from now on: for each frame, and after every change.
  platform::draw2d::Point Show();
  platform::draw2d::Point shown() const { return shown_; }

 private:
  double PlaceOf(const ScrollAxis& axis, bool coasts) const;
  void Drag(ScrollAxis& axis, double way);
  void Step();
  void Step(ScrollAxis& axis, bool& coasts);

  base::Time& time_;
  int type_ = VERTICAL;
  platform::draw2d::Point pressed_, shown_;
  bool xCoasts_ = false, yCoasts_ = false;
  double stepAt_ = 0;  // the moment of the last step
  base::TimerHandle steps_;
};

}  // namespace ui
