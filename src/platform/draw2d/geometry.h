// geometry.h
// Points, rectangles and the matrices that carry them from one space into another. x grows to the
// right, y downwards, angles are in radians and turn clockwise.
#pragma once

#include <array>

namespace platform::draw2d {

struct Point {
  double x = 0, y = 0;

  bool operator==(const Point&) const = default;
  Point operator+(Point other) const { return {x + other.x, y + other.y}; }
  Point operator-(Point other) const { return {x - other.x, y - other.y}; }
  Point operator*(double factor) const { return {x * factor, y * factor}; }
};

struct Rect {
  double x = 0, y = 0, width = 0, height = 0;

  bool operator==(const Rect&) const = default;
  double right() const { return x + width; }
  double bottom() const { return y + height; }
  Point center() const { return {x + width / 2, y + height / 2}; }
  // No area.
  bool empty() const { return !(width > 0 && height > 0); }
  // The left and the top edge belong to it, the right and the bottom one do not.
  bool Contains(Point point) const {
    return point.x >= x && point.y >= y && point.x < right() && point.y < bottom();
  }
  // Without area when they do not meet.
  Rect Intersect(const Rect& other) const;
  // The smallest one around both; a point counts for nothing, and so does one without an end.
  Rect Union(const Rect& other) const;
};

struct Matrix {
  double a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;  // x' = a x + c y + tx, y' = b x + d y + ty

  static Matrix Move(double x, double y) { return {1, 0, 0, 1, x, y}; }
  static Matrix Scale(double x, double y) { return {x, 0, 0, y, 0, 0}; }
  static Matrix Turn(double radians);

  bool operator==(const Matrix&) const = default;
  Point operator*(Point p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
  // `inner` first, then this one.
  Matrix operator*(const Matrix& inner) const {
    return {a * inner.a + c * inner.b,        b * inner.a + d * inner.b,
            a * inner.c + c * inner.d,        b * inner.c + d * inner.d,
            a * inner.tx + c * inner.ty + tx, b * inner.tx + d * inner.ty + ty};
  }
  // Rectangles stay rectangles: neither turned nor skewed.
  bool upright() const { return b == 0 && c == 0; }
  // The smallest upright rectangle around the result.
  Rect Extent(const Rect& rect) const;
  // Of a matrix that squeezes everything into a line: all zero.
  Matrix Inverse() const;
  // How many units of the outer space one inner unit measures, along x and y.
  double scaleX() const;
  double scaleY() const;
};

// Top left, top right, bottom left, bottom right.
using Corners = std::array<Point, 4>;
Corners CornersOf(const Rect& rect);
Rect ExtentOf(const Corners& corners);

}  // namespace platform::draw2d
