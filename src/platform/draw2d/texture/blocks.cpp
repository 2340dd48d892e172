/*
 * Turns DXT and ETC blocks into plain RGBA. UnpackBlocks walks the blocks row by row, Unpack picks
 * the decoders for the kind, and these fill a Block of 4 x 4 pixels, whose visible part is copied
 * out. Colour and alpha are decoded separately into the same Block: Set leaves alpha alone, and
 * the alpha decoders write the fourth byte alone. Nothing is kept between blocks.
 */
#include "platform/draw2d/texture/blocks.h"

#include <algorithm>
#include <array>

namespace platform::draw2d {
namespace {

using Byte = std::uint8_t;
using Pixel = std::array<int, 3>;

constexpr int kSide = 4;

// The pixels of one block: RGBA, row by row.
struct Block {
  std::array<Byte, 4 * kSide * kSide> rgba;

  // Starting at 255 makes pixels opaque for the kinds that carry no alpha.
  Block() { rgba.fill(255); }
  Byte* At(int x, int y) { return &rgba[std::size_t(4 * (kSide * y + x))]; }
  // Clamping happens here, so callers may pass sums below 0 or above 255, as Plus returns them.
  void Set(int x, int y, const Pixel& colour) {
    for (int c = 0; c < 3; ++c) At(x, y)[c] = Byte(std::clamp(colour[std::size_t(c)], 0, 255));
  }
};

Pixel Plus(const Pixel& colour, int more) {
  return {colour[0] + more, colour[1] + more, colour[2] + more};
}

// ---- DXT: two colours or levels of alpha, and what lies between them

Pixel Of565(const Byte* bytes) {
  // The lower byte comes first.
  const int packed = bytes[0] | bytes[1] << 8;
  const int r = packed >> 11, g = packed >> 5 & 63, b = packed & 31;
  // The top bits are repeated at the bottom so that the full range is reached: 31 becomes 248 | 7
  // = 255, and 0 stays 0.
  return {r << 3 | r >> 2, g << 2 | g >> 4, b << 3 | b >> 2};
}

void UnpackDxtColour(const Byte* bytes, bool mayBeClear, Block& block) {
  const Pixel first = Of565(bytes), second = Of565(bytes + 2);
  // The order of the two packed numbers chooses the form: if the first is not greater, there are
  // three colours and a transparent one. Dxt5 has its own alpha and passes false, so it gets four
  // colours in either order.
  const bool isClear = mayBeClear && (bytes[0] | bytes[1] << 8) <= (bytes[2] | bytes[3] << 8);
  const auto between = [&](int a, int b, int parts) {
    Pixel mixed{};
    for (std::size_t c = 0; c < 3; ++c) mixed[c] = (a * first[c] + b * second[c]) / parts;
    return mixed;
  };
  // For channels 255 and 0 the four-colour form gives 255, 0, 170, 85; the other form gives 255,
  // 0, 127 and black.
  const std::array colours = {first, second, isClear ? between(1, 1, 2) : between(2, 1, 3),
                              isClear ? Pixel{} : between(1, 2, 3)};
  for (int y = 0; y < kSide; ++y) {
    for (int x = 0; x < kSide; ++x) {
      // One byte a row, two bits a pixel, the leftmost pixel in the lowest bits: 0xE4 gives the
      // indices 0, 1, 2, 3.
      const int index = bytes[4 + y] >> (2 * x) & 3;
      block.Set(x, y, colours[std::size_t(index)]);
      if (isClear && index == 3) block.At(x, y)[3] = 0;
    }
  }
}

void UnpackDxtAlpha(const Byte* bytes, Block& block) {
  // Entries 6 and 7 keep 0 and 255 in the form with fewer steps; otherwise the loop below
  // overwrites them.
  std::array<int, 8> levels = {bytes[0], bytes[1], 0, 0, 0, 0, 0, 255};
  // Again the order of the two ends chooses: 7 steps fill entries 2 to 7, 5 steps fill 2 to 5.
  // With 255 and 0, entry 2 is 6 * 255 / 7 = 218.
  const int steps = levels[0] > levels[1] ? 7 : 5;
  for (int i = 1; i < steps; ++i) {
    levels[std::size_t(i + 1)] = ((steps - i) * levels[0] + i * levels[1]) / steps;
  }
  std::uint64_t indices = 0;
  // Six bytes hold sixteen indices of three bits. Reading from the last byte down puts the first
  // pixel in the lowest bits.
  for (int i = 5; i >= 0; --i) indices = indices << 8 | bytes[2 + i];
  for (int i = 0; i < kSide * kSide; ++i) {
    block.At(i % kSide, i / kSide)[3] = Byte(levels[indices >> (3 * i) & 7]);
  }
}

// ---- ETC: a colour for each half, and how far each pixel is lighter or darker; or one of three
// other forms, which are told by sums that no colour has. Pixels go down the columns.

constexpr int kShades[8][2] = {{2, 8},   {5, 17},  {9, 29},   {13, 42},
                               {18, 60}, {24, 80}, {33, 106}, {47, 183}};
constexpr int kDistances[8] = {3, 6, 11, 16, 23, 32, 41, 64};

// The two bits of an index lie apart, the high one in bytes 4 and 5, the low one in bytes 6 and 7,
// counted down the columns. For x = 1, y = 2 that is bit 6 of both numbers, found in bytes 5 and
// 7.
int IndexAt(const Byte* bytes, int x, int y) {
  const int bit = kSide * x + y;
  const int low = (bytes[6] << 8 | bytes[7]) >> bit & 1,
            high = (bytes[4] << 8 | bytes[5]) >> bit & 1;
  return high << 1 | low;
}

// Multiplying by 17 repeats the four bits: 10 becomes 0xAA, 15 becomes 255.
Pixel Of4(int r, int g, int b) { return {r * 17, g * 17, b * 17}; }
Pixel Of5(const Pixel& c) {
  return {c[0] << 3 | c[0] >> 2, c[1] << 3 | c[1] >> 2, c[2] << 3 | c[2] >> 2};
}

// The bits for the halves' colours differ between the two forms, so the caller decodes them;
// shades, direction and indices are read here.
void UnpackHalves(const Byte* bytes, const Pixel& first, const Pixel& second, Block& block) {
  const bool isFlipped = bytes[3] & 1;  // one above the other
  for (int y = 0; y < kSide; ++y) {
    for (int x = 0; x < kSide; ++x) {
      const bool isSecond = (isFlipped ? y : x) >= kSide / 2;
      // Three bits choose the row of shades: the top three of byte 3 for the first half, the next
      // three for the second.
      const int* shades = kShades[isSecond ? bytes[3] >> 2 & 7 : bytes[3] >> 5];
      const int index = IndexAt(bytes, x, y), shade = shades[index & 1];
      // The low bit of the index chooses the smaller or larger shade, the high bit darkens. Index
      // 3 with shades 2 and 8 takes 8 away.
      block.Set(x, y, Plus(isSecond ? second : first, index & 2 ? -shade : shade));
    }
  }
}

void UnpackPaints(const Byte* bytes, const std::array<Pixel, 4>& paints, Block& block) {
  for (int y = 0; y < kSide; ++y) {
    for (int x = 0; x < kSide; ++x) {
      block.Set(x, y, paints[std::size_t(IndexAt(bytes, x, y))]);
    }
  }
}

// One colour alone, and one with its lighter and darker neighbours.
void UnpackT(const Byte* b, Block& block) {
  // Red is gathered around bit 2, which is left out: with the top three bits it has the task of
  // making the red sum overflow, by which UnpackEtcColour finds this form.
  const Pixel one = Of4((b[0] >> 1 & 12) | (b[0] & 3), b[1] >> 4, b[1] & 15);
  const Pixel other = Of4(b[2] >> 4, b[2] & 15, b[3] >> 4);
  // Bit 1 of byte 3 is skipped, as it is the flag that UnpackEtcColour tests first.
  const int distance = kDistances[(b[3] >> 1 & 6) | (b[3] & 1)];
  UnpackPaints(b, {one, Plus(other, distance), other, Plus(other, -distance)}, block);
}

// The neighbours of two colours.
void UnpackH(const Byte* b, Block& block) {
  // The colours are scattered over the bytes because green must overflow while red must not; the
  // bits skipped here serve that.
  const int r1 = b[0] >> 3 & 15, g1 = (b[0] << 1 & 14) | (b[1] >> 4 & 1),
            b1 = (b[1] & 8) | (b[1] << 1 & 6) | b[2] >> 7;
  const int r2 = b[2] >> 3 & 15, g2 = (b[2] << 1 & 14) | b[3] >> 7, b2 = b[3] >> 3 & 15;
  // Only two bits of the distance are stored; the order of the two colours gives the lowest one.
  // With both bits set and the first colour not smaller, the entry is 4 | 2 | 1 = 7, a distance of
  // 64.
  const bool isOrdered = (r1 << 8 | g1 << 4 | b1) >= (r2 << 8 | g2 << 4 | b2);
  const int distance = kDistances[(b[3] & 4) | (b[3] << 1 & 2) | int(isOrdered)];
  const Pixel one = Of4(r1, g1, b1), other = Of4(r2, g2, b2);
  UnpackPaints(
      b, {Plus(one, distance), Plus(one, -distance), Plus(other, distance), Plus(other, -distance)},
      block);
}

// A slope between three corners.
void UnpackPlane(const Byte* b, Block& block) {
  // Both widen a number to eight bits by repeating its top bits, so 63 and 127 become 255.
  const auto of6 = [](int v) { return v << 2 | v >> 4; };
  const auto of7 = [](int v) { return v << 1 | v >> 6; };
  const Pixel origin = {of6(b[0] >> 1 & 63), of7((b[0] << 6 & 64) | (b[1] >> 1 & 63)),
                        of6((b[1] << 5 & 32) | (b[2] & 24) | (b[2] << 1 & 6) | b[3] >> 7)};
  const Pixel right = {of6((b[3] >> 1 & 62) | (b[3] & 1)), of7(b[4] >> 1),
                       of6((b[4] << 5 & 32) | b[5] >> 3)};
  const Pixel below = {of6((b[5] << 3 & 56) | b[6] >> 5), of7((b[6] << 2 & 124) | b[7] >> 6),
                       of6(b[7] & 63)};
  for (int y = 0; y < kSide; ++y) {
    for (int x = 0; x < kSide; ++x) {
      Pixel colour{};
      for (std::size_t c = 0; c < 3; ++c) {
        // `right` and `below` lie four pixels from the origin, just outside of the block, hence
        // the division by 4; the 2 rounds it. From 0 to 255 the pixel at x = 3 gets (765 + 2) >> 2
        // = 191. The far corner can leave the range, which Set clamps.
        colour[c] =
            (x * (right[c] - origin[c]) + y * (below[c] - origin[c]) + 4 * origin[c] + 2) >> 2;
      }
      block.Set(x, y, colour);
    }
  }
}

void UnpackEtcColour(const Byte* b, Block& block) {
  // Without this flag the block holds two separate colours of four bits a channel. With it, the
  // second colour is a difference from the first, and the other forms become possible.
  if (!(b[3] & 2)) {
    return UnpackHalves(b, Of4(b[0] >> 4, b[1] >> 4, b[2] >> 4),
                        Of4(b[0] & 15, b[1] & 15, b[2] & 15), block);
  }
  Pixel first{}, second{};
  for (std::size_t c = 0; c < 3; ++c) {
    const int step = b[c] & 7;
    first[c] = b[c] >> 3;
    // Three bits with a sign, from -4 to 3: a byte 0xFF gives 31 and then 30.
    second[c] = first[c] + (step > 3 ? step - 8 : step);
  }
  const auto overflows = [&](std::size_t c) { return second[c] < 0 || second[c] > 31; };
  // The order counts: the first channel that overflows decides, and later ones may overflow by
  // chance of their data. A first byte of 0x04 gives 0 - 4, so it leads to UnpackT.
  if (overflows(0)) return UnpackT(b, block);
  if (overflows(1)) return UnpackH(b, block);
  if (overflows(2)) return UnpackPlane(b, block);
  UnpackHalves(b, Of5(first), Of5(second), block);
}

// The row comes from the low four bits of byte 1, the column from a pixel's index.
constexpr std::int8_t kAlphaSteps[16][8] = {
    {-3, -6, -9, -15, 2, 5, 8, 14}, {-3, -7, -10, -13, 2, 6, 9, 12}, {-2, -5, -8, -13, 1, 4, 7, 12},
    {-2, -4, -6, -13, 1, 3, 5, 12}, {-3, -6, -8, -12, 2, 5, 7, 11},  {-3, -7, -9, -11, 2, 6, 8, 10},
    {-4, -7, -8, -11, 3, 6, 7, 10}, {-3, -5, -8, -11, 2, 4, 7, 10},  {-2, -6, -8, -10, 1, 5, 7, 9},
    {-2, -5, -8, -10, 1, 4, 7, 9},  {-2, -4, -8, -10, 1, 3, 7, 9},   {-2, -5, -7, -10, 1, 4, 6, 9},
    {-3, -4, -7, -10, 2, 3, 6, 9},  {-1, -2, -3, -10, 0, 1, 2, 9},   {-4, -6, -8, -9, 3, 5, 7, 8},
    {-3, -5, -7, -9, 2, 4, 6, 8}};

void UnpackEtcAlpha(const Byte* bytes, Block& block) {
  std::uint64_t indices = 0;
  // Here the highest byte comes first, unlike in UnpackDxtAlpha, so the first pixel has the top
  // three of the 48 bits.
  for (int i = 2; i < 8; ++i) indices = indices << 8 | bytes[i];
  for (int i = 0; i < kSide * kSide; ++i) {
    const int step = kAlphaSteps[bytes[1] & 15][indices >> (45 - 3 * i) & 7];
    // Pixels go down the columns. A base of 250 with byte 1 = 0x20 and index 7 gives 250 + 14 * 2
    // = 278, clamped to 255.
    block.At(i / kSide, i % kSide)[3] = Byte(std::clamp(bytes[0] + step * (bytes[1] >> 4), 0, 255));
  }
}

Block Unpack(Blocks kind, const Byte* bytes) {
  Block block;
  switch (kind) {
    case Blocks::Dxt1:
      UnpackDxtColour(bytes, true, block);
      break;
    case Blocks::Dxt5:
      // Kinds of 16 bytes have alpha in the first eight and colours in the last eight.
      UnpackDxtColour(bytes + 8, false, block);
      UnpackDxtAlpha(bytes, block);
      break;
    case Blocks::Etc:
      UnpackEtcColour(bytes, block);
      break;
    case Blocks::EtcAlpha:
      UnpackEtcColour(bytes + 8, block);
      UnpackEtcAlpha(bytes, block);
      break;
  }
  return block;
}

}  // namespace

std::vector<Byte> UnpackBlocks(Blocks kind, std::span<const Byte> bytes, int width, int height) {
  std::vector<Byte> rgba(std::size_t{4} * std::size_t(width) * std::size_t(height));
  const Byte* at = bytes.data();
  for (int top = 0; top < height; top += kSide) {
    // `at` moves on by a whole block even where the picture ends inside of it, since such blocks
    // are stored in full.
    for (int left = 0; left < width; left += kSide, at += BytesOfBlock(kind)) {
      Block block = Unpack(kind, at);
      // Cuts off what lies beyond the right edge: with a width of 6, the second block gives two
      // columns.
      const int columns = std::min(kSide, width - left);
      for (int y = 0; y < std::min(kSide, height - top); ++y) {
        const std::size_t row = std::size_t(top + y) * std::size_t(width) + std::size_t(left);
        std::copy_n(block.At(0, y), 4 * columns, &rgba[4 * row]);
      }
    }
  }
  return rgba;
}

}  // namespace platform::draw2d
