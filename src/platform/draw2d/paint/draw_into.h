// draw_into.h
// Draws nodes and bitmaps into a bitmap, inside the call and without the graphics card. The result
// is the same picture as on the screen.
//
//   auto badge = MakeRef<Bitmap>(64, 64);
//   DrawInto(*badge, *star, {.matrix = Matrix::Scale(2, 2)});
#pragma once

#include <optional>

#include "platform/draw2d/paint/painter.h"
#include "platform/draw2d/text/text_effect.h"
#include "platform/draw2d/texture/bitmap.h"

namespace platform::draw2d {

class Node;

struct DrawOptions {
  Matrix matrix = {};  // to pixels of the target; the node's own place and scale do not count
  double alpha = 1;
  Blend blend = Blend::Normal;
  std::optional<Rect> clip = {};             // in pixels of the target
  std::optional<ColourMatrix> colours = {};  // `ColourMatrix::Transform` for factors and offsets
  bool smoothing = true;                     // of a bitmap
};

void DrawInto(Bitmap& target, const Node& node, const DrawOptions& options = {});
void DrawInto(Bitmap& target, const Bitmap& source, const DrawOptions& options = {});

// The same picture with glows, shadows and changes of colour, in the order of the list. What would
// lie outside is cut off.
Ref<Bitmap> WithEffects(const Bitmap& bitmap, const TextEffects& effects);

}  // namespace platform::draw2d
