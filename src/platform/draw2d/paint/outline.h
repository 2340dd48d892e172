// outline.h
// Lines and curves around an area, and how much of each pixel it covers.
#pragma once

#include <cstdint>
#include <vector>

#include "platform/draw2d/geometry.h"

namespace platform::draw2d {

// One closed figure of straight lines and quadratic curves.
class Figure {
 public:
  static Figure Box(const Rect& rect);
  // In a box; the corners are quarters of an ellipse of the given size.
  static Figure RoundBox(const Rect& rect, double cornerWidth, double cornerHeight);

  explicit Figure(Point start) : start_(start) {}
  void LineTo(Point to) { steps_.push_back({(end() + to) * 0.5, to, true}); }
  void CurveTo(Point control, Point to) { steps_.push_back({control, to, false}); }

  Point end() const { return steps_.empty() ? start_ : steps_.back().to; }
  bool empty() const { return steps_.empty(); }
  Rect extent() const;
  // Straight lines only, near enough for the eye.
  std::vector<Point> Lines(const Matrix& matrix) const;

 private:
  struct Step {
    Point control, to;
    bool straight;
  };
  Point start_;
  std::vector<Step> steps_;
};

// Gathers figures and gives the share of each pixel, 0 to 255, that lies in at least one of them.
class CoverageMap {
 public:
  CoverageMap(int width, int height);
  void Add(std::vector<Point> lines);
  std::vector<std::uint8_t> Result() const;

 private:
  void AddEdge(Point from, Point to);

  int width_, height_;
  std::vector<float> changes_;  // of the covered share from one pixel to the next
};

}  // namespace platform::draw2d
