/*
 * Cuts a rectangle, mapped to target pixels by a matrix, with an outer area. While everything is
 * upright, the box alone is the answer and count_ stays 0. Otherwise the rectangle becomes four
 * clockwise corners, the edges of the outer area cut them one after another, and box_ shrinks to
 * what is left.
 */
#include "platform/draw2d/paint/clip_area.h"

namespace platform::draw2d {
namespace {

// Twice the area, positive when the corners turn clockwise on the screen.
double Turning(const Point* corners, int count) {
  double sum = 0;
  for (int i = 0; i < count; ++i) {
    const Point a = corners[i], b = corners[(i + 1) % count];
    sum += a.x * b.y - b.x * a.y;
  }
  return sum;
}

}  // namespace

ClipArea::ClipArea(const ClipArea* outer, const Rect& rect, const Matrix& matrix) {
  const Rect extent = matrix.Extent(rect);
  box_ = outer ? outer->box_.Intersect(extent) : extent;
  // A line without width gains an extent with area once it is turned by 45 degrees, so emptiness
  // is read from the rectangle.
  if (rect.empty()) box_.width = 0;
  if (empty() || (matrix.upright() && (!outer || outer->upright()))) return;

  const Corners around = CornersOf(rect);
  std::array<Point, 2 * kMost> corners = {matrix * around[0], matrix * around[1],
                                          matrix * around[3], matrix * around[2]};
  count_ = 4;
  // A mirroring matrix reverses the corners, but ForEachEdge promises clockwise edges.
  if (Turning(corners.data(), count_) < 0) std::reverse(corners.begin(), corners.begin() + count_);
  if (outer) {
    outer->ForEachEdge([&](Point from, Point to) {
      // A cut adds at most one corner to a convex outline: 15 become 16, which still fit corners_.
      if (count_ >= kMost) return;
      const Point way = to - from;
      count_ = CutOutline(
          corners, count_, [&](Point p) { return way.x * (p.y - from.y) - way.y * (p.x - from.x); },
          [](Point a, Point b, double share) { return a + (b - a) * share; });
    });
  }
  if (count_ < 3) {
    box_.width = 0;
    count_ = 0;
    return;
  }
  std::copy_n(corners.begin(), count_, corners_.begin());
  const auto [left, right] =
      std::minmax_element(begin(), end(), [](const Point& a, const Point& b) { return a.x < b.x; });
  const auto [top, bottom] =
      std::minmax_element(begin(), end(), [](const Point& a, const Point& b) { return a.y < b.y; });
  box_ = {left->x, top->y, right->x - left->x, bottom->y - top->y};
}

}  // namespace platform::draw2d
