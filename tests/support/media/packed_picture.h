// packed_picture.h
// Packs pictures for graphics cards, as the tools of other writers do, with all smaller copies.
//
//   files.storage().Write("skin.atf", PackedPicture({skin}));
//   files.storage().Write("night.atf", PackedPicture({right, left, above, below, ahead, behind}));
#pragma once

#include <algorithm>
#include <array>
#include <bit>
#include <cmath>
#include <cstring>

#include "platform/draw2d/texture/bitmap.h"
#include "tests/support/media/packed_texture.h"

namespace packing {

using platform::draw2d::Bitmap;
using Pixel = std::array<int, 4>;      // red, green, blue, alpha
using Pixels = std::array<Pixel, 16>;  // of a block, row by row; beyond the edge they repeat

// Clamping lets sizes below four pixels still fill a block: in a copy two pixels wide, the columns
// read are 0, 1, 1, 1.
inline Pixels BlockAt(const Bitmap& bitmap, int left, int top) {
  Pixels pixels;
  for (int i = 0; i < 16; ++i) {
    const int x = std::min(left + i % 4, bitmap.width() - 1);
    const int y = std::min(top + i / 4, bitmap.height() - 1);
    std::copy_n(bitmap.pixels() + 4 * (std::size_t(y) * bitmap.width() + x), 4, pixels[i].begin());
  }
  return pixels;
}

// Squared, and without alpha, which is packed on its own.
inline int Distance(const Pixel& a, const Pixel& b) {
  int sum = 0;
  for (int c = 0; c < 3; ++c) sum += (a[c] - b[c]) * (a[c] - b[c]);
  return sum;
}

// Lowest byte first, as the blocks want it; the container around them writes its numbers highest
// byte first.
template <class Number>
void Append(std::string& file, Number number, int bytes) {
  for (int i = 0; i < bytes; ++i) file += char(number >> (8 * i) & 0xFF);
}

// The two colours that differ most, and for each pixel the nearest of what lies between them.
inline std::string PackColours(const Pixels& pixels) {
  // Clear pixels have no say in the choice, as their colour is never seen. While `from` is still
  // clear, the first visible pair is taken whatever its distance, even a pixel with itself. If all
  // are clear, both ends stay at pixel 0.
  const Pixel *from = &pixels[0], *to = from;
  for (const Pixel& a : pixels) {
    for (const Pixel& b : pixels) {
      const bool isSeen = a[3] > 0 && b[3] > 0;
      if (isSeen && (from->at(3) == 0 || Distance(a, b) > Distance(*from, *to))) {
        from = &a;
        to = &b;
      }
    }
  }
  // Rounds to 5, 6 and 5 bits with red on top: a red of 128 becomes (128 * 31 + 127) / 255 = 16.
  const auto packed = [](const Pixel& colour) {
    return (colour[0] * 31 + 127) / 255 << 11 | (colour[1] * 63 + 127) / 255 << 5 |
           (colour[2] * 31 + 127) / 255;
  };
  // The larger number must come first, as that order tells the card to mix two colours in between.
  // The ends are swapped along with it, or the choices below would point at the wrong paints.
  const int high = std::max(packed(*from), packed(*to)), low = std::min(packed(*from), packed(*to));
  if (packed(*from) < packed(*to)) std::swap(from, to);
  std::array<Pixel, 4> paints{*from, *to};
  for (int c = 0; c < 3; ++c) {
    paints[2][c] = (2 * paints[0][c] + paints[1][c]) / 3;
    paints[3][c] = (paints[0][c] + 2 * paints[1][c]) / 3;
  }
  std::uint32_t choices = 0;
  // With equal ends all choices stay 0, the first colour. In that order choice 3 could mean a
  // clear pixel.
  for (int i = 0; i < 16 && high > low; ++i) {
    const auto nearest = std::ranges::min_element(
        paints, {}, [&](const Pixel& paint) { return Distance(paint, pixels[i]); });
    // Two bits for each pixel, the first pixel lowest.
    choices |= std::uint32_t(nearest - paints.begin()) << (2 * i);
  }
  std::string block;
  Append(block, high, 2);
  Append(block, low, 2);
  Append(block, choices, 4);
  return block;
}

// Eight steps from the highest alpha to the lowest.
inline std::string PackAlpha(const Pixels& pixels) {
  const auto alpha = [](const Pixel& pixel) { return pixel[3]; };
  // The highest is written first, which selects the form with eight steps. When all are equal the
  // choices stay 0 and read as that one value.
  const auto [low, high] = std::ranges::minmax(pixels, {}, alpha);
  const int range = high[3] - low[3];
  std::uint64_t choices = 0;
  for (int i = 0; i < 16 && range > 0; ++i) {
    // Rounds to the nearest step, then renumbers it, since choice 0 is the highest, 1 the lowest
    // and 2 to 7 lie between. From 255 down to 0, an alpha of 128 gives (7 * 127 + 127) / 255 =
    // step 3, so choice 4.
    const int step = (7 * (high[3] - pixels[i][3]) + range / 2) / range;
    const int choice = step == 0 ? 0 : step == 7 ? 1 : step + 1;
    choices |= std::uint64_t(choice) << (3 * i);
  }
  std::string block;
  Append(block, high[3], 1);
  Append(block, low[3], 1);
  Append(block, choices, 6);
  return block;
}

// Blocks go row by row, 8 bytes each, or 16 with the alpha half in front. Even a single pixel
// takes a whole block.
inline std::string PackBlocks(const Bitmap& bitmap, bool hasAlpha) {
  std::string blocks;
  for (int y = 0; y < bitmap.height(); y += 4) {
    for (int x = 0; x < bitmap.width(); x += 4) {
      const Pixels pixels = BlockAt(bitmap, x, y);
      if (hasAlpha) blocks += PackAlpha(pixels);
      blocks += PackColours(pixels);
    }
  }
  return blocks;
}

// Looks at each fourth byte, the alpha, and stops at the first that is not full.
inline bool IsOpaque(const Bitmap& bitmap) {
  const std::size_t bytes = std::size_t(4) * bitmap.width() * bitmap.height();
  for (std::size_t i = 3; i < bytes; i += 4) {
    if (bitmap.pixels()[i] != 255) return false;
  }
  return true;
}

}  // namespace packing

// One picture, or the six sides of a cube. What is no power of two wide or high gets a clear
// margin.
inline std::string PackedPicture(std::vector<base::Ref<platform::draw2d::Bitmap>> faces) {
  constexpr int kPlain = 3, kWithAlpha = 5, kCube = 0x80;
  // The first face sets the size for all, so there must be at least one. A width of 300 becomes
  // 512, which makes ten sizes from 512 down to 1.
  const int width = int(std::bit_ceil(unsigned(faces[0]->width())));
  const int height = int(std::bit_ceil(unsigned(faces[0]->height())));
  const int sizes = std::bit_width(unsigned(std::max(width, height)));
  // Replaces only the references in this method's own list; the caller's pictures stay as they
  // are.
  for (auto& face : faces) {
    auto whole = base::MakeRef<packing::Bitmap>(width, height);
    whole->Copy(*face, {0, 0, double(face->width()), double(face->height())}, {});
    face = whole;
  }
  // Asked after the margin is added, so an opaque picture that needed one is packed with alpha.
  // One answer serves all faces, as the format is written once.
  const bool hasAlpha =
      !std::ranges::all_of(faces, [](const auto& face) { return packing::IsOpaque(*face); });
  std::vector<std::vector<std::string>> levels;
  for (auto face : faces) {
    // All sizes of one face, largest first, then the next face. Only the first of the three
    // packings is filled; the others are written with length zero.
    for (int i = 0; i < sizes; ++i) {
      levels.push_back({packing::PackBlocks(*face, hasAlpha), "", ""});
      // A side stops at 1 while the other still shrinks: 8 x 2, 4 x 1, 2 x 1, 1 x 1.
      face = face->Scaled(std::max(face->width() / 2, 1), std::max(face->height() / 2, 1));
    }
  }
  const int format = (hasAlpha ? kWithAlpha : kPlain) | (faces.size() > 1 ? kCube : 0);
  return PackedTexture(format, std::countr_zero(unsigned(width)),
                       std::countr_zero(unsigned(height)), levels, 2, sizes);
}
