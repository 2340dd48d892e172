// glyphs.h
// Draws a bitmap font from the device's Chinese font: one picture and its description.
#pragma once

#include <string>
#include <string_view>

#include "base/ref.h"
#include "platform/draw2d/texture/bitmap.h"

namespace content {

struct Glyphs {
  base::Ref<platform::draw2d::Bitmap> bitmap;
  std::string xml;
};

// All characters that occur in `texts`, and printable Latin.
Glyphs DrawGlyphs(std::string_view texts, int size, const std::string& face);

}  // namespace content
