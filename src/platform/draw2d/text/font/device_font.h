// device_font.h
// The device's one text font: found by the system, shaped, and painted at any size.
#pragma once

#include <memory>

#include "platform/draw2d/text/font/typeface.h"

namespace platform::draw2d {

class DeviceFont : public Typeface {
 public:
  // The regular or the bold face; made on first use.
  static const DeviceFont& Get(bool bold);

  // The same for every font file, so that layouts do not depend on the machine.
  double lineHeight(double size) const override;
  double baseline(double size) const override;
  void Shape(std::u16string_view text, std::size_t from, std::size_t to, double size,
             std::vector<Glyph>& glyphs) const override;
  Coverage Paint(std::uint32_t glyph, const GlyphLook& look) const override;

 private:
  explicit DeviceFont(bool bold);
  ~DeviceFont() override;

  struct Files;
  std::unique_ptr<Files> files_;
};

}  // namespace platform::draw2d
