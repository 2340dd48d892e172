// ios_scroll_thumb.h
// The thin bar along a list that tells how much of it shows, and where. It appears while the list
// moves; pulled beyond an end, it grows shorter there.
#pragma once

#include "platform/draw2d/tree/container.h"
#include "ui/widgets/pictures/grid_image.h"
#include "ui/widgets/scroll/scroll_axis.h"

namespace ui {

class IOSScrollThumb : public platform::draw2d::Container {
 public:
  // The lengths that it keeps: at rest, and however short it is drawn.
  struct Least {
    double atRest, ever;
  };
  // `bar` is upright, also for a list that runs across.
  IOSScrollThumb(bool across, base::Ref<GridImage> bar, double thickness, Least least);
  // A black bar with round ends.
  static base::Ref<GridImage> Capsule(double thickness);

  // Lies behind the bar, a little longer than the window, and appears with it.
  void SetTrack(const base::Ref<platform::draw2d::Node>& track);
  void FitTrack(double window);

  // Where it is along the window, in units from its beginning, and how long.
  struct Place {
    double at = 0, length = 0;
  };
  static Place PlaceOf(const ScrollAxis& axis, Least least);
  void Show(const ScrollAxis& axis);
  // One frame of fading; false: nothing is left to see.
  bool Fade();

  // Asleep it stays invisible.
  void sleep();
  void wakeup() { asleep_ = false; }

 private:
  const bool across_;
  const base::Ref<GridImage> bar_;
  const double thickness_;
  const Least least_;
  base::Ref<platform::draw2d::Node> track_;
  bool asleep_ = false;
};

}  // namespace ui
