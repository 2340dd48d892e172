// sl_transform_calu.h
// Carries points from one quadrilateral into another: a point on an edge follows the ends of that
// edge, one in the middle follows all edges, the nearest most.
#pragma once

#include <array>

#include "platform/draw2d/geometry.h"

namespace ui {

struct SLTransformCalu {
  using Point = platform::draw2d::Point;
  using Quadrilateral = std::array<Point, 4>;  // clockwise from the top left

  static Point GetTransformPoint(const Quadrilateral& source, const Quadrilateral& target,
                                 Point point);

  // From a point to the line through `a` and `b`, which are two places.
  static Point PointToLinePoint(Point a, Point b, Point point);  // the foot of the perpendicular
  static double PointToLineDistance(Point a, Point b, Point point);
  static int PointToLineInLine(Point a, Point b, Point point);  // 1: the foot lies between them; -1
};

}  // namespace ui
