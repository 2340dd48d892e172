// tile.h
// What images and quads share: four corners in the own space, which may be moved.
#pragma once

#include "platform/draw2d/tree/node.h"

namespace platform::draw2d {

class Tile : public Node {
 public:
  // Top left, top right, bottom left, bottom right.
  const Corners& corners() const { return corners_; }
  void SetCorner(int index, Point place);
  void SetCorners(const Corners& corners);

 protected:
  Tile(double width, double height) : corners_(CornersOf({0, 0, width, height})) {}
  Rect Measure() const override;
  Corners Shown(const Look& look) const;  // between two frames

 private:
  Corners corners_, former_;
  int changed_ = -1;
};

}  // namespace platform::draw2d
