// font.h
// Fonts by name. A name means the bitmap font that is registered under it, else the device's font.
// So no name is unknown, not even the empty one, and a text may be made before its font is there:
// it changes over when the font comes or goes.
//
// All device fonts are one Chinese and Latin sans font with the same line height everywhere, so a
// layout does not depend on the machine. What a bitmap font lacks is taken from it too, and what it
// lacks itself, such as emoji, from any other font that the device has.
#pragma once

#include <string_view>

#include "base/life/ref.h"

namespace platform::draw2d {

class Texture;

// `description` is the font's XML: <info size>, <common lineHeight base>, <char id x y width height
// xoffset yoffset xadvance>. Throws base::DataError when it is none. Replaces a font of that name.
void RegisterBitmapFont(std::string_view name, const base::Ref<Texture>& glyphs,
                        std::string_view description);
void RemoveBitmapFont(std::string_view name);
bool IsBitmapFont(std::string_view name);

}  // namespace platform::draw2d
