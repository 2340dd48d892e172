// tile.h
// What images and quads share: a rectangle of the own space, whose corners may be moved.
#pragma once

#include "platform/draw2d/tree/node.h"

namespace platform::draw2d {

class Tile : public Node {
 public:
  // Top left, top right, bottom left, bottom right.
  Corners corners() const;
  void SetCorner(int index, Point place);
  void SetCorners(const Corners& corners);

  MaskPicture AsMask(const Matrix& toPixels) const override;

 protected:
  Tile(double width, double height) : box_{0, 0, width, height} {}
  ~Tile() override;
  // Back to a rectangle.
  void SetBox(double width, double height);
  const Rect& box() const { return box_; }
  Rect Measure() const override { return box_; }

  // The corners between two frames; null while they have not been moved.
  std::optional<Corners> MovedCorners(const Look& look) const;

 private:
  struct Moved {
    Corners now, former;
    int changed = -1;
  };
  Rect box_;  // around the corners
  std::unique_ptr<Moved> moved_;
};

}  // namespace platform::draw2d
