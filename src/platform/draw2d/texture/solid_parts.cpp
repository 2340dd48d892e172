/*
 * Notes once, for each square of 16 x 16 pixels, whether all its alpha values are 255, so that
 * Hold can later answer for a rectangle without the pixels.
 */
#include "platform/draw2d/texture/solid_parts.h"

#include <algorithm>
#include <cmath>

#include "platform/draw2d/texture/bitmap.h"

namespace platform::draw2d {
namespace {

constexpr int kSide = 16;  // of a square, in pixels

}  // namespace

SolidParts::SolidParts(const Bitmap& bitmap)
    : columns_((bitmap.width() + kSide - 1) / kSide),
      rows_((bitmap.height() + kSide - 1) / kSide),
      solid_(std::size_t(columns_) * std::size_t(rows_), true) {
  if (bitmap.opaque()) return;
  const std::uint8_t* alpha = bitmap.pixels() + 3;
  for (int y = 0; y < bitmap.height(); ++y) {
    for (int column = 0; column < columns_; ++column) {
      // The last column may be narrower: 40 pixels make squares of 16, 16 and 8. The widths add up
      // to a row, so `alpha` runs on into the next row by itself.
      const int width = std::min(kSide, bitmap.width() - column * kSide);
      std::uint8_t all = 255;
      for (int x = 0; x < width; ++x, alpha += 4) all &= *alpha;
      if (all != 255) solid_[std::size_t(y / kSide) * std::size_t(columns_) + column] = false;
    }
  }
}

bool SolidParts::Hold(const Rect& pixels) const {
  const auto square = [](double pixel, int count) {
    // Clamped, so that beyond the edges the outermost squares answer.
    return std::clamp(static_cast<int>(std::floor(pixel)) / kSide, 0, count - 1);
  };
  if (solid_.empty()) return false;
  // The right edge is exclusive: a part from 0 to 16 ends in pixel 15, column 0.
  const int left = square(pixels.x, columns_),
            right = square(std::ceil(pixels.right()) - 1, columns_);
  const int top = square(pixels.y, rows_), bottom = square(std::ceil(pixels.bottom()) - 1, rows_);
  for (int row = top; row <= bottom; ++row) {
    for (int column = left; column <= right; ++column) {
      if (!solid_[std::size_t(row) * std::size_t(columns_) + column]) return false;
    }
  }
  return true;
}

}  // namespace platform::draw2d
