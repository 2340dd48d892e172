// device_font.h
// The device's one text font: found by the system, shaped, and painted at any size. Emoji, signs
// and letters that it lacks come from the other fonts of the device; what none has is a box.
#pragma once

#include <memory>

#include "platform/draw2d/text/font/typeface.h"

namespace platform::draw2d {

struct FontFile;

class DeviceFont : public Typeface {
 public:
  ~DeviceFont() override;

  // The regular or the bold face; made on first use.
  static const DeviceFont& Get(bool bold);

  // The same for every font file, so that layouts do not depend on the machine.
  double lineHeight(double size) const override;
  double baseline(double size) const override;
  void Shape(std::u16string_view text, std::size_t from, std::size_t to, double size,
             std::vector<Glyph>& glyphs) const override;
  Coverage Paint(std::uint32_t glyph, const GlyphLook& look) const override;

 private:
  DeviceFont(const FontFile& file, bool bold);

  bool Has(char32_t character) const;
  const DeviceFont& FontFor(char32_t character) const;
  // With no other font's help.
  void ShapeAlone(std::u16string_view text, std::size_t from, std::size_t to, double size,
                  std::vector<Glyph>& glyphs) const;

  struct Files;
  std::unique_ptr<Files> files_;
};

}  // namespace platform::draw2d
