// solid_parts.h
// Where nothing shines through a picture, in squares. Known also when its pixels have gone to the
// graphics card.
#pragma once

#include <vector>

#include "platform/draw2d/geometry.h"

namespace platform::draw2d {

class Bitmap;

class SolidParts {
 public:
  SolidParts() = default;  // nowhere
  explicit SolidParts(const Bitmap& bitmap);

  // Whether all squares are solid that a part of the picture touches; beyond its edges it goes on
  // as they are.
  bool Hold(const Rect& pixels) const;

 private:
  int columns_ = 0, rows_ = 0;
  std::vector<bool> solid_;
};

}  // namespace platform::draw2d
