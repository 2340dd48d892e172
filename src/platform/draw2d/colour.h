// colour.h
// Colours are plain numbers, 0xRRGGBB or 0xAARRGGBB, as data and callers write them. A matrix
// changes all colours of what is drawn.
#pragma once

#include <array>
#include <cstdint>

namespace platform::draw2d {

inline constexpr std::uint32_t kWhite = 0xFFFFFFFF;
inline constexpr std::uint32_t Opaque(std::uint32_t rgb) { return rgb | 0xFF000000; }

// Rows for red, green, blue and alpha: four factors and an offset, in units of 0..255.
//
//   node->SetFilter(ColourMatrix::Grey());
//   node->SetFilter(ColourMatrix().Brightness(0.2).Saturation(-0.5));
struct ColourMatrix {
  std::array<float, 20> numbers = {1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0, 0, 0, 0, 0, 1, 0};

  static ColourMatrix Grey();
  // Each channel times a factor, plus an offset from -255 to 255.
  static ColourMatrix Transform(const std::array<float, 4>& factors,
                                const std::array<float, 4>& offsets = {});
  // Settings from -1 to 1, applied in this order.
  static ColourMatrix Adjust(double brightness, double contrast, double hue, double saturation);

  // Each changes the result of what stands before it.
  ColourMatrix Brightness(double amount) const;  // adds 255 times the amount
  ColourMatrix Contrast(double amount) const;    // 1 + amount, about the middle
  ColourMatrix Hue(double amount) const;         // 1 = half a turn; keeps the luminance
  ColourMatrix Saturation(double amount) const;  // -1 = grey

  // `first`, then this one.
  ColourMatrix operator*(const ColourMatrix& first) const;
  std::uint32_t operator()(std::uint32_t argb) const;
  bool operator==(const ColourMatrix&) const = default;
};

}  // namespace platform::draw2d
