// coverage.h
// A painted glyph: how much of each pixel it covers, and the same for what shines or falls from it.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace platform::draw2d {

struct Coverage {
  int left = 0, top = 0;  // of the first pixel, from the pen on the baseline; down is positive
  int width = 0, height = 0;
  std::vector<std::uint8_t> pixels{};
  std::vector<std::uint8_t> colours{};  // red, green and blue of each pixel; none: white

  bool empty() const { return pixels.empty(); }
};

// A glow or a shadow; lengths in pixels. The coverage is blurred by a box, `times` over, multiplied
// by the strength and cut at 1. So a great strength gives a solid outline.
struct Halo {
  double x = 0, y = 0;  // away from the glyph
  double blurX = 0, blurY = 0;
  double strength = 1, alpha = 1;
  int times = 1;

  bool operator==(const Halo&) const = default;
};

// One coverage for each halo. Each is made of the glyph with the halos before it, and drawn beneath
// them.
std::vector<Coverage> PaintHalos(const Coverage& glyph, std::span<const Halo> halos);

}  // namespace platform::draw2d
