// typeface.h
// A font as layout and drawing see it.
#pragma once

#include <string_view>
#include <vector>

#include "base/life/ref.h"
#include "platform/draw2d/text/font/coverage.h"

namespace platform::draw2d {

class Typeface;

inline constexpr std::uint32_t kNoGlyph = 0xFFFFFFFF;  // takes room, shows nothing

// Lengths are units at the wanted size.
struct Glyph {
  const Typeface* face = nullptr;
  std::uint32_t id = kNoGlyph;  // in its face
  std::uint32_t unit = 0;       // the first UTF-16 unit it stands for
  float advance = 0;            // to the next glyph
  float x = 0, y = 0;           // from the pen to where it is drawn
};

// What a glyph is painted like; lengths in pixels.
struct GlyphLook {
  double width = 0, height = 0;  // of the font's size across and down
  double shift = 0;              // to the right, below one pixel
  bool italic = false;
};

class Typeface : public base::Counted {
 public:
  virtual double lineHeight(double size) const = 0;
  virtual double baseline(double size) const = 0;  // from the top of the line

  // Adds the glyphs of the units from `from` to `to`, with one glyph at least for each character.
  virtual void Shape(std::u16string_view text, std::size_t from, std::size_t to, double size,
                     std::vector<Glyph>& glyphs) const = 0;

  virtual Coverage Paint(std::uint32_t glyph, const GlyphLook& look) const = 0;
  // Its glyphs have colours of their own.
  virtual bool colourful() const { return false; }
};

// The face that a font name stands for. It stays good until `FontsVersion` changes.
const Typeface& FindTypeface(std::string_view font, bool bold);
// Changes when a font comes or goes.
int FontsVersion();

}  // namespace platform::draw2d
