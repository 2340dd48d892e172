#include "platform/draw2d/paint/clip_area.h"

#include <algorithm>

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
  if (rect.empty()) box_.width = 0;
  if (empty() || (matrix.upright() && (!outer || outer->upright()))) return;

  const Corners around = CornersOf(rect);
  std::array<Point, 2 * kMost> corners = {matrix * around[0], matrix * around[1],
                                          matrix * around[3], matrix * around[2]};
  count_ = 4;
  if (Turning(corners.data(), count_) < 0) std::reverse(corners.begin(), corners.begin() + count_);
  if (outer) {
    outer->ForEachEdge([&](Point from, Point to) {
      if (count_ >= kMost) return;
      std::array<Point, 2 * kMost> kept;
      int many = 0;
      const Point way = to - from;
      const auto inside = [&](Point p) { return way.x * (p.y - from.y) - way.y * (p.x - from.x); };
      for (int i = 0; i < count_; ++i) {
        const Point a = corners[i], b = corners[(i + 1) % count_];
        const double at = inside(a), next = inside(b);
        if (at >= 0) kept[many++] = a;
        if ((at > 0 && next < 0) || (at < 0 && next > 0)) {
          kept[many++] = a + (b - a) * (at / (at - next));
        }
      }
      corners = kept;
      count_ = many;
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
