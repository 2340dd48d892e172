/*
 * Turns figures of lines and curves into the coverage of pixels. A Figure keeps its steps in its
 * own units; Lines maps them by a matrix and splits the curves into straight pieces. CoverageMap
 * takes such points through Add, where AddEdge notes for each row only how the coverage changes
 * from pixel to pixel. Result sums these changes from left to right, so it can be asked after any
 * number of figures.
 */
#include "platform/draw2d/paint/outline.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace platform::draw2d {
namespace {

constexpr double kTolerance = 0.1;  // pixels between a curve and its lines
constexpr int kCurvesPerCorner = 4;

}  // namespace

Figure Figure::Box(const Rect& rect) {
  Figure figure({rect.x, rect.y});
  figure.LineTo({rect.right(), rect.y});
  figure.LineTo({rect.right(), rect.bottom()});
  figure.LineTo({rect.x, rect.bottom()});
  return figure;
}

Figure Figure::RoundBox(const Rect& rect, double cornerWidth, double cornerHeight) {
  // The corner size is that of the whole ellipse, hence the half: a width of 20 gives a radius of
  // 10. More than the box allows is cut to its width, and the straight side then has no length.
  const double rx = std::min(std::abs(cornerWidth), rect.width) / 2;
  const double ry = std::min(std::abs(cornerHeight), rect.height) / 2;
  if (rx <= 0 || ry <= 0) return Box(rect);
  const double left = rect.x + rx, right = rect.right() - rx;
  const double top = rect.y + ry, bottom = rect.bottom() - ry;
  // In the order of growing angles from 0, which points right; as y grows downwards, the outline
  // runs clockwise from the lower right corner.
  const std::array<Point, 4> centers = {
      {{right, bottom}, {left, bottom}, {left, top}, {right, top}}};
  constexpr double kStep = std::numbers::pi / 2 / kCurvesPerCorner;
  // The tangents at both ends of a curve meet here. A step is 22.5 degrees, so the control point
  // lies at 1 / cos(11.25°), about 1.02 radii.
  const double reach = 1 / std::cos(kStep / 2);  // of a control point from the center
  Figure figure({rect.right(), bottom});
  for (int corner = 0; corner < 4; ++corner) {
    const Point center = centers[std::size_t(corner)];
    const auto at = [&](double angle, double far) {
      return center + Point{std::cos(angle) * rx * far, std::sin(angle) * ry * far};
    };
    const double start = corner * std::numbers::pi / 2;
    // Joins the corner before to this one. The last side, on the right, needs no step because the
    // figure closes itself.
    if (corner > 0) figure.LineTo(at(start, 1));
    for (int i = 0; i < kCurvesPerCorner; ++i) {
      figure.CurveTo(at(start + (i + 0.5) * kStep, reach), at(start + (i + 1) * kStep, 1));
    }
  }
  return figure;
}

std::vector<Point> Figure::Lines(const Matrix& matrix) const {
  std::vector<Point> lines = {matrix * start_};
  for (const Step& step : steps_) {
    // Mapped before the split, so that the tolerance is measured in pixels of the target whatever
    // the scale.
    const Point from = lines.back(), control = matrix * step.control, to = matrix * step.to;
    if (!step.straight) {
      const Point bend = from + to - control * 2;
      // A curve strays from its chord by a quarter of the bend, and n parts divide that by n * n.
      // From (0, 0) over (10, 10) to (20, 0) the bend is 20 long: the root of 50 rounds up to 8
      // parts, which stray by about 0.08.
      const double count = std::sqrt(std::hypot(bend.x, bend.y) / (4 * kTolerance));
      const int parts = static_cast<int>(std::clamp(std::ceil(count), 1.0, 64.0));
      for (int i = 1; i < parts; ++i) {
        const double t = double(i) / parts, s = 1 - t;
        lines.push_back(from * (s * s) + control * (2 * s * t) + to * (t * t));
      }
    }
    lines.push_back(to);
  }
  return lines;
}

Rect Figure::extent() const {
  // At this scale the tolerance is 0.1 / 16 of a unit; the result is divided back below.
  const std::vector<Point> lines = Lines(Matrix::Scale(16, 16));  // finer than a unit
  double left = lines[0].x, right = left, top = lines[0].y, bottom = top;
  for (const Point point : lines) {
    left = std::min(left, point.x), right = std::max(right, point.x);
    top = std::min(top, point.y), bottom = std::max(bottom, point.y);
  }
  return {left / 16, top / 16, (right - left) / 16, (bottom - top) / 16};
}

CoverageMap::CoverageMap(int width, int height)
    : width_(width), height_(height), changes_(std::size_t(width + 2) * std::size_t(height)) {}

// All figures turn the same way, so that they add up where they lie on each other.
void CoverageMap::Add(std::vector<Point> lines) {
  double turning = 0;
  for (std::size_t i = 0; i < lines.size(); ++i) {
    const Point a = lines[i], b = lines[(i + 1) % lines.size()];
    turning += a.x * b.y - b.x * a.y;
  }
  if (turning < 0) std::reverse(lines.begin(), lines.end());
  for (std::size_t i = 0; i < lines.size(); ++i) {
    AddEdge(lines[i], lines[(i + 1) % lines.size()]);
  }
}

// An edge changes, in each row it crosses, the share of the pixels to its right.
void CoverageMap::AddEdge(Point from, Point to) {
  if (from.y == to.y) return;
  // In a clockwise figure the left side runs up and adds coverage, the right side runs down and
  // takes it away again.
  const double sign = from.y < to.y ? -1 : 1;
  if (from.y > to.y) std::swap(from, to);
  const double slope = (to.x - from.x) / (to.y - from.y);
  const double top = std::max(from.y, 0.0), bottom = std::min(to.y, double(height_));
  for (int row = int(top); row < bottom; ++row) {
    const double upper = std::max(top, double(row)), lower = std::min(bottom, row + 1.0);
    const double share = (lower - upper) * sign;
    const auto inside = [&](double y) {
      // What lies left of the map is moved to its border, so that it still covers the row from the
      // first pixel on.
      return std::clamp(from.x + (y - from.y) * slope, 0.0, double(width_));
    };
    double left = inside(upper), right = inside(lower);
    if (left > right) std::swap(left, right);
    float* changes = changes_.data() + std::size_t(row) * std::size_t(width_ + 2);
    // Shared out over the pixels that the edge crosses in this row, by the area to its right.
    const double length = right - left;
    double before = 0;  // covered share of the pixel before
    for (int x = int(left); x <= int(right); ++x) {
      double covered;
      if (length < 1e-9) {
        // An upright edge at 2.25 covers 0.75 of pixel 2; the remaining 0.25 is added to pixel 3
        // after the loop, and the sum stays at 1 from there.
        covered = x + 1 - left;
      } else {
        const auto area = [&](double end) {  // under the edge, up to `end`
          const double way = std::clamp(end - left, 0.0, length);
          // A triangle as far as the edge reaches, then full height. For an edge from 1 to 3,
          // pixel 1 gets 0.25, pixel 2 gets 0.75 and pixel 3 gets 1.
          return way * way / (2 * length) + std::max(0.0, end - right);
        };
        covered = area(x + 1) - area(x);
      }
      changes[x] += static_cast<float>((covered - before) * share);
      before = covered;
    }
    changes[int(right) + 1] += static_cast<float>((1 - before) * share);
  }
}

std::vector<std::uint8_t> CoverageMap::Result() const {
  std::vector<std::uint8_t> result(std::size_t(width_) * std::size_t(height_));
  for (int y = 0; y < height_; ++y) {
    const float* changes = changes_.data() + std::size_t(y) * std::size_t(width_ + 2);
    float covered = 0;
    for (int x = 0; x < width_; ++x) {
      covered += changes[x];
      // Where figures overlap the sum passes 1 and is cut there; a coverage of 0.5 gives 128.
      result[std::size_t(y) * std::size_t(width_) + std::size_t(x)] =
          static_cast<std::uint8_t>(std::min(std::abs(covered), 1.f) * 255 + 0.5f);
    }
  }
  return result;
}

}  // namespace platform::draw2d
