// blocks.h
// Textures as graphics cards hold them: blocks of 4 x 4 pixels in 8 or 16 bytes each, row by row.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace platform::draw2d {

enum class Blocks {
  Dxt1,
  Dxt5,
  Etc,       // ETC1, and ETC2 without alpha, which contains it
  EtcAlpha,  // ETC2 with alpha
};

constexpr std::size_t BytesOfBlock(Blocks kind) {
  return kind == Blocks::Dxt5 || kind == Blocks::EtcAlpha ? 16 : 8;
}
constexpr std::size_t SizeOfBlocks(Blocks kind, int width, int height) {
  return std::size_t(width + 3) / 4 * (std::size_t(height + 3) / 4) * BytesOfBlock(kind);
}

// A picture in blocks, and all its halves down to one pixel.
struct PackedPixels {
  Blocks kind;
  int width, height;
  std::vector<std::vector<std::uint8_t>> levels;
};

// RGBA, four bytes a pixel. `bytes` must have the size that width and height demand.
std::vector<std::uint8_t> UnpackBlocks(Blocks kind, std::span<const std::uint8_t> bytes, int width,
                                       int height);

}  // namespace platform::draw2d
