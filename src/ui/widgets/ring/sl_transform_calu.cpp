#include "ui/widgets/ring/sl_transform_calu.h"

#include <algorithm>
#include <cmath>

namespace ui {

using platform::draw2d::Point;

namespace {

double Length(Point way) { return std::hypot(way.x, way.y); }

// How far along the way from a (0) to b (1) the foot stands.
double ShareOf(Point a, Point b, Point point) {
  const Point edge = b - a, way = point - a;
  return (way.x * edge.x + way.y * edge.y) / (edge.x * edge.x + edge.y * edge.y);
}

// What a point by an edge moves, when the ends of the edge move so far.
Point MoveBy(Point a, Point b, Point point, Point moveA, Point moveB) {
  const Point foot = SLTransformCalu::PointToLinePoint(a, b, point);
  const double toA = Length(foot - a), toB = Length(foot - b), nearest = std::min(toA, toB);
  const double u = toA == 0 ? 1 : nearest / toA, v = toB == 0 ? 1 : nearest / toB;
  const double weightA = u / (u + v), weightB = v / (u + v);
  const int inside = SLTransformCalu::PointToLineInLine(a, b, point);
  return (moveA * weightA + moveB * weightB) * (1 / std::abs(weightA + weightB * inside));
}

}  // namespace

Point SLTransformCalu::PointToLinePoint(Point a, Point b, Point point) {
  return a + (b - a) * ShareOf(a, b, point);
}

double SLTransformCalu::PointToLineDistance(Point a, Point b, Point point) {
  return Length(point - PointToLinePoint(a, b, point));
}

int SLTransformCalu::PointToLineInLine(Point a, Point b, Point point) {
  const double share = ShareOf(a, b, point);
  return share >= 0 && share <= 1 ? 1 : -1;
}

Point SLTransformCalu::GetTransformPoint(const Quadrilateral& source, const Quadrilateral& target,
                                         Point point) {
  std::array<Point, 4> moves;
  std::array<double, 4> distances, weights;
  for (std::size_t i = 0; i < 4; ++i) {
    const std::size_t next = (i + 1) % 4;
    const Point a = source[i], b = source[next];
    moves[i] = MoveBy(a, b, point, target[i] - a, target[next] - b);
    distances[i] = PointToLineDistance(a, b, point);
  }
  const double nearest = *std::ranges::min_element(distances);
  double sum = 0;
  for (std::size_t i = 0; i < 4; ++i) {
    sum += weights[i] = distances[i] == 0 ? 1 : nearest / distances[i];
  }
  for (std::size_t i = 0; i < 4; ++i) point = point + moves[i] * (weights[i] / sum);
  return point;
}

}  // namespace ui
