/*
 * Reads the glyph table of a bitmap font once, in the constructor, and afterwards only scales it.
 * Shape names its own glyphs by character code, and Paint looks the picture up by that same code.
 * Lengths are stored at the font's own size, so both multiply by the wanted size over size_.
 */
#include "platform/draw2d/text/font/bitmap_font.h"

#include "base/codec/xml.h"
#include "base/events/error.h"
#include "base/numbers/rounding.h"
#include "platform/draw2d/text/font/device_font.h"
#include "platform/draw2d/text/layout/characters.h"

namespace platform::draw2d {

BitmapFont::BitmapFont(Ref<Texture> texture, std::string_view description)
    : texture_(std::move(texture)) {
  const auto font = base::ParseXml(description);
  const base::XmlNode* info = font ? font->child("info") : nullptr;
  const base::XmlNode* common = font ? font->child("common") : nullptr;
  const base::XmlNode* characters = font ? font->child("chars") : nullptr;
  if (info) size_ = std::abs(info->attribute("size").toNumber());
  // Later code divides by size_, so zero must not get through; the form !(size_ > 0) refuses NaN
  // as well.
  if (!common || !characters || !(size_ > 0)) throw base::DataError("no bitmap font");
  lineHeight_ = common->attribute("lineHeight").toInt();
  baseline_ = common->attribute("base").toInt();
  for (const base::XmlNode* character : characters->childrenNamed("char")) {
    const auto number = [&](const char* name) {
      return double(character->attribute(name).toInt());
    };
    characters_[character->attribute("id").toUInt32()] = {
        {number("x"), number("y"), number("width"), number("height")},
        number("xoffset"),
        number("yoffset"),
        number("xadvance")};
  }
}

void BitmapFont::Shape(std::u16string_view text, std::size_t from, std::size_t to, double size,
                       std::vector<Glyph>& glyphs) const {
  const double scale = size / size_;
  std::size_t lacking = from;  // the first unit of a stretch that the font lacks
  // Hands the stretch from lacking up to end to the device font. If units 2 and 3 of five are
  // lacking, the glyph at 4 calls borrow(4), which shapes 2 to 4, and the last borrow(5) finds
  // nothing left.
  const auto borrow = [&](std::size_t end) {
    if (end > lacking) DeviceFont::Get(false).Shape(text, lacking, end, size, glyphs);
  };
  for (std::size_t at = from; at < to;) {
    const std::size_t begin = at;
    const char32_t character = NextCharacter(text, at);
    const auto found = characters_.find(character);
    if (found == characters_.end()) continue;
    borrow(begin);
    lacking = at;
    glyphs.push_back({this, character, static_cast<std::uint32_t>(begin),
                      static_cast<float>(found->second.advance * scale)});
  }
  borrow(to);
}

Coverage BitmapFont::Paint(std::uint32_t glyph, const GlyphLook& look) const {
  const Character& character = characters_.at(glyph);
  const Rect& source = character.source;
  const Ref<Bitmap> pixels = texture_->ToBitmap();
  if (!pixels || source.empty()) return {};
  Bitmap piece(base::CeilInt(source.width), base::CeilInt(source.height));
  piece.Copy(*pixels, source, {});
  const double across = look.width / size_, down = look.height / size_;
  // Moves the origin from the top of the line to the baseline. With size_ 32, baseline 26 and a
  // wanted size of 16, a y of 4 gives (4 - 26) * 0.5 = -11, eleven pixels above the pen.
  Coverage coverage{base::RoundInt(character.x * across),
                    base::RoundInt((character.y - baseline_) * down),
                    std::max(1, base::RoundInt(source.width * across)),
                    std::max(1, base::RoundInt(source.height * down))};
  const Ref<Bitmap> scaled = piece.Scaled(coverage.width, coverage.height);
  const std::uint8_t* pixel = scaled->pixels();
  for (int i = 0; i < coverage.width * coverage.height; ++i, pixel += 4) {
    // Of the four bytes of a pixel, three go to the colours and the fourth is the coverage.
    coverage.colours.insert(coverage.colours.end(), pixel, pixel + 3);
    coverage.pixels.push_back(pixel[3]);
  }
  return coverage;
}

}  // namespace platform::draw2d
