// bitmap_font.h
// A font whose glyphs are pictures on a texture, with their places in an XML text.
#pragma once

#include <string_view>
#include <unordered_map>

#include "platform/draw2d/text/font/typeface.h"
#include "platform/draw2d/texture/texture.h"

namespace platform::draw2d {

class BitmapFont : public Typeface {
 public:
  // Throws DataError when the description is none.
  BitmapFont(Ref<Texture> texture, std::string_view description);

  double lineHeight(double size) const override { return lineHeight_ * size / size_; }
  double baseline(double size) const override { return baseline_ * size / size_; }
  // What the font lacks comes from the device font at the same size.
  void Shape(std::u16string_view text, std::size_t from, std::size_t to, double size,
             std::vector<Glyph>& glyphs) const override;
  // The picture in the wanted size.
  Coverage Paint(std::uint32_t glyph, const GlyphLook& look) const override;
  bool colourful() const override { return true; }

 private:
  struct Character {
    Rect source;
    double x = 0, y = 0;  // from the pen at the top of the line
    double advance = 0;
  };
  Ref<Texture> texture_;
  double size_ = 0, lineHeight_ = 0, baseline_ = 0;  // pixels, as all in here
  std::unordered_map<char32_t, Character> characters_;
};

}  // namespace platform::draw2d
