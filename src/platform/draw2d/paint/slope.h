// slope.h
// How a texture lies on the target: its coordinates at any pixel.
#pragma once

#include <cmath>
#include <span>

#include "platform/draw2d/geometry.h"

namespace platform::draw2d {

// A number that changes evenly over the target.
struct Slope {
  double x = 0, y = 0, at = 0;
  double operator()(Point p) const { return x * p.x + y * p.y + at; }
};

// For a convex outline of corners {x, y, depth, u, v}, as painters have them. Divided by the depth,
// all coordinates change evenly.
struct TexturePlane {
  template <class Corner>
  explicit TexturePlane(std::span<const Corner> outline) {
    const auto place = [&](std::size_t i) {
      return Point{outline[i].x / outline[i].depth, outline[i].y / outline[i].depth};
    };
    // The corners that span most are the most exact.
    const Point origin = place(0);
    std::size_t second = 0, third = 0;
    Point across, down;
    for (std::size_t i = 1; i < outline.size(); ++i) {
      for (std::size_t j = i + 1; j < outline.size(); ++j) {
        const Point a = place(i) - origin, b = place(j) - origin;
        const double now = a.x * b.y - a.y * b.x;
        if (std::abs(now) <= std::abs(area)) continue;
        area = now, second = i, third = j, across = a, down = b;
      }
    }
    if (area == 0) return;
    const auto slope = [&](auto value) {
      const double first = value(outline[0]);
      const double a = value(outline[second]) - first, b = value(outline[third]) - first;
      Slope result{(a * down.y - b * across.y) / area, (b * across.x - a * down.x) / area, 0};
      result.at = first - result.x * origin.x - result.y * origin.y;
      return result;
    };
    u_ = slope([](const Corner& c) { return double(c.u) / c.depth; });
    v_ = slope([](const Corner& c) { return double(c.v) / c.depth; });
    near_ = slope([](const Corner& c) { return 1.0 / c.depth; });
  }

  double DepthAt(Point p) const { return 1 / near_(p); }
  Point TexelAt(Point p) const { return Point{u_(p), v_(p)} * DepthAt(p); }

  double area = 0;  // none: it is only a line

 private:
  Slope u_, v_, near_;
};

}  // namespace platform::draw2d
