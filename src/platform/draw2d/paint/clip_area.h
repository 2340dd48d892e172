// clip_area.h
// What may show: a convex outline in pixels of the target. Most of them are upright rectangles,
// which cost next to nothing.
#pragma once

#include "platform/draw2d/geometry.h"

namespace platform::draw2d {

class ClipArea {
 public:
  // The whole target.
  explicit ClipArea(const Rect& target) : box_(target) {}
  // The part of `outer` that also lies in a rectangle of another space.
  ClipArea(const ClipArea* outer, const Rect& rect, const Matrix& matrix);

  // Nothing shows.
  bool empty() const { return box_.empty(); }
  const Rect& box() const { return box_; }
  // The area is its box.
  bool upright() const { return count_ == 0; }
  // Else its corners, clockwise.
  const Point* begin() const { return corners_.data(); }
  const Point* end() const { return corners_.data() + count_; }

 private:
  static constexpr int kMost = 16;
  Rect box_;
  int count_ = 0;
  std::array<Point, kMost> corners_;
};

}  // namespace platform::draw2d
