// clip_area.h
// What may show: a convex outline in pixels of the target. Most of them are upright rectangles,
// which cost next to nothing.
#pragma once

#include <algorithm>

#include "platform/draw2d/geometry.h"

namespace platform::draw2d {

// Cuts a convex outline along a line and answers how many corners are left. `inside` is positive on
// the side that stays, `mix` makes the corner between two others.
template <class Corner, std::size_t Most, class Inside, class Mix>
int CutOutline(std::array<Corner, Most>& outline, int count, Inside inside, Mix mix) {
  std::array<Corner, Most> kept;
  int left = 0;
  for (int i = 0; i < count && left + 2 <= int(Most); ++i) {
    const Corner &a = outline[i], &b = outline[(i + 1) % count];
    const auto at = inside(a), next = inside(b);
    if (at >= 0) kept[left++] = a;
    if ((at > 0 && next < 0) || (at < 0 && next > 0)) kept[left++] = mix(a, b, at / (at - next));
  }
  std::copy_n(kept.begin(), left, outline.begin());
  return left;
}

class ClipArea {
 public:
  // A whole target.
  explicit ClipArea(const Rect& target) : box_(target) {}
  // The part of `outer` that also lies in a rectangle of another space.
  ClipArea(const ClipArea* outer, const Rect& rect, const Matrix& matrix);

  // Nothing shows.
  bool empty() const { return box_.empty(); }
  const Rect& box() const { return box_; }
  // The area is its box.
  bool upright() const { return count_ == 0; }

  // Calls `visit(from, to)` for each edge, clockwise: the area lies to the right of it.
  template <class Visit>
  void ForEachEdge(Visit&& visit) const {
    if (!upright()) {
      for (int i = 0; i < count_; ++i) visit(corners_[i], corners_[(i + 1) % count_]);
      return;
    }
    const Corners box = CornersOf(box_);
    visit(box[0], box[1]);
    visit(box[1], box[3]);
    visit(box[3], box[2]);
    visit(box[2], box[0]);
  }

 private:
  static constexpr int kMost = 16;
  const Point* begin() const { return corners_.data(); }
  const Point* end() const { return corners_.data() + count_; }

  Rect box_;
  int count_ = 0;
  std::array<Point, kMost> corners_;
};

}  // namespace platform::draw2d
