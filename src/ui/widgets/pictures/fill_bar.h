// fill_bar.h
// A bar with round ends, on a ground that is a little larger.
#pragma once

#include "platform/draw2d/tree/container.h"
#include "ui/widgets/pictures/grid_image.h"

namespace ui {

class SLUIMaker;

class FillBar : public platform::draw2d::Container {
 public:
  static constexpr double kLong = 432, kMargin = 4;

  // `fill`: the picture. `groundFollows`: the ground is as long as what is filled.
  FillBar(SLUIMaker& maker, std::string_view fill, bool groundFollows, double length = kLong);
  void SetRatio(double ratio);  // 0 to 1; 0 is empty
  double end() const;           // of what is filled, in the own space

 private:
  const base::Ref<GridImage> ground_, fill_;
  const bool groundFollows_;
  const double length_;
};

}  // namespace ui
