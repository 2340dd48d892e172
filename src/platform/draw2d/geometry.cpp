/*
 * Computes overlaps and enclosing rectangles, and carries rectangles through matrices and back.
 * The functions keep no state and return new values. Degenerate input gets a fixed answer instead
 * of an error: a zero size, the other rectangle or a matrix of zeros.
 */
#include "platform/draw2d/geometry.h"

#include <algorithm>
#include <cmath>

namespace platform::draw2d {

Rect Rect::Intersect(const Rect& other) const {
  const double left = std::max(x, other.x), top = std::max(y, other.y);
  // Rectangles that lie apart would give a negative size: 0..10 and 20..30 give left 20 and right
  // 10, which becomes width 0.
  return {left, top, std::max(0.0, std::min(right(), other.right()) - left),
          std::max(0.0, std::min(bottom(), other.bottom()) - top)};
}

Rect Rect::Union(const Rect& other) const {
  const auto counts = [](const Rect& one) {
    // One infinite or NaN member makes the whole sum non-finite, so a single test covers all four.
    // A line, with only one size above zero, still counts.
    const bool isFinite = std::isfinite(one.x + one.y + one.width + one.height);
    return isFinite && (one.width > 0 || one.height > 0);
  };
  if (!counts(other)) return *this;
  if (!counts(*this)) return other;
  const double left = std::min(x, other.x), top = std::min(y, other.y);
  return {left, top, std::max(right(), other.right()) - left,
          std::max(bottom(), other.bottom()) - top};
}

Matrix Matrix::Turn(double radians) {
  const double sine = std::sin(radians), cosine = std::cos(radians);
  return {cosine, sine, -sine, cosine, 0, 0};
}

Rect Matrix::Extent(const Rect& rect) const {
  const Point from = *this * Point{rect.x, rect.y};
  // The two edges from the first corner are carried over as vectors. Their negative parts shift
  // the left and top, and their absolute parts add up to the size: a 10 by 4 rectangle at the
  // origin, turned by a quarter, gives about x -4, y 0, width 4, height 10.
  const double ax = a * rect.width, ay = b * rect.width;
  const double cx = c * rect.height, cy = d * rect.height;
  return {from.x + std::min(ax, 0.0) + std::min(cx, 0.0),
          from.y + std::min(ay, 0.0) + std::min(cy, 0.0), std::abs(ax) + std::abs(cx),
          std::abs(ay) + std::abs(cy)};
}

Matrix Matrix::Inverse() const {
  const double area = a * d - b * c;
  if (area == 0) return {0, 0, 0, 0, 0, 0};
  // The last two numbers undo the move after scaling back: scale 2 with move 6 gives 0.5 and -3,
  // so 8 returns to 1.
  return {
      d / area, -b / area, -c / area, a / area, (c * ty - d * tx) / area, (b * tx - a * ty) / area};
}

// The length of the carried unit vector, so mirroring does not make it negative.
double Matrix::scaleX() const { return b == 0 ? std::abs(a) : std::hypot(a, b); }
double Matrix::scaleY() const { return c == 0 ? std::abs(d) : std::hypot(c, d); }

Corners CornersOf(const Rect& rect) {
  return {{{rect.x, rect.y},
           {rect.right(), rect.y},
           {rect.x, rect.bottom()},
           {rect.right(), rect.bottom()}}};
}

Rect ExtentOf(const Corners& corners) {
  const auto [left, right] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
  const auto [top, bottom] = std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
  return {left, top, right - left, bottom - top};
}

}  // namespace platform::draw2d
