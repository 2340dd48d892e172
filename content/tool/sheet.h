// sheet.h
// Packs small pictures into one large one and writes the sprite sheet that tells where they lie.
#pragma once

#include <string>
#include <vector>

#include "base/life/ref.h"
#include "platform/draw2d/texture/bitmap.h"

namespace content {

using platform::draw2d::Bitmap;

struct Drawn {
  std::string name;
  base::Ref<Bitmap> bitmap;
  bool plate = false;  // stands in for a picture that is not drawn; the sheet says so
  double scale = 1;    // pixels per unit of the layout that shows it
};

struct Packed {
  base::Ref<Bitmap> bitmap;
  std::string xml;
};

// Throws when they do not fit into 2048 x 2048 or a name stands twice.
Packed Pack(std::vector<Drawn> pictures);

}  // namespace content
