// Textures that were packed for graphics cards.
#include "platform/draw2d/texture/blocks.h"
#include "platform/draw2d/texture/picture.h"
#include "tests/support/media/packed_texture.h"

#include <gtest/gtest.h>

namespace platform::draw2d {
namespace {

using Packings = std::vector<std::string>;

// One colour or alpha for all 16 pixels of a block.
const std::string kRedDxt("\x00\xF8\x00\x00\x00\x00\x00\x00", 8);
// The length is given because the bytes contain zeros: read as a C string, this one would end
// after two.
const std::string kHalfDxt("\x80\x80\x00\x00\x00\x00\x00\x00", 8);
const std::string kRedEtc("\xFF\x00\x00\x00\x00\x00\x00\x00", 8);
const std::string kGreyEtc("\x77\x77\x77\x00\x00\x00\x00\x00", 8);
const std::string kHalfEtc("\x80\x00\x00\x00\x00\x00\x00\x00", 8);

// Sizes are given to PackedTexture as powers of two, so 2 and 2 make 4 x 4 pixels, and (3, 1) is
// the end of the second row. A file that cannot be read gives 0, which no test here expects.
std::uint32_t PixelOf(const std::string& file) {
  const Picture picture = DecodePicture(base::Bytes(file).span());
  return picture.bitmap ? picture.bitmap->Get(3, 1) : 0;
}

// The place in the list tells the packing: DXT first, ETC third, and a fourth that comes with
// version 3. The same red is 0xFF0000 from DXT but 0xFF0202 from ETC, so the pixel also shows
// which one was read; where both are there, DXT wins. Format 5 puts alpha before colour in DXT and
// in the fourth packing, but behind it in the third.
TEST(PackedTextures, EachPackingOfEachFormatIsRead) {
  const struct {
    int format, version;
    Packings packings;
    std::uint32_t pixel;
  } cases[] = {
      {3, 0, {kRedDxt, "", ""}, 0xFFFF0000},
      {3, 2, {kRedDxt, "x", kRedEtc}, 0xFFFF0000},
      {3, 2, {"", "", kRedEtc}, 0xFFFF0202},
      {3, 3, {"", "", "", kRedEtc}, 0xFFFF0202},
      {5, 2, {kHalfDxt + kRedDxt, "", ""}, 0x80FF0000},
      {5, 2, {"", "", kRedEtc + kGreyEtc}, 0x79FF0202},
      {5, 3, {"", "", "", kHalfEtc + kRedEtc}, 0x80FF0202},
  };
  for (const auto& each : cases) {
    EXPECT_EQ(PixelOf(PackedTexture(each.format, 2, 2, {each.packings}, each.version)), each.pixel)
        << each.format << " " << each.version;
  }
}

TEST(PackedTextures, TheFirstSizeCountsAndFacesStandSideBySide) {
  const std::string blue("\x1F\x00\x00\x00\x00\x00\x00\x00", 8);
  const Packings red = {kRedDxt, "", ""}, small = {blue, "", ""};
  // The last argument is the number of sizes: here two of one face, below one for each of six
  // faces.
  const std::string twoSizes = PackedTexture(3, 2, 2, {red, small}, 2, 2);
  EXPECT_EQ(PixelOf(twoSizes), 0xFFFF0000);
  const std::string cube =
      PackedTexture(3 | 0x80, 2, 2, {red, small, red, small, small, red}, 2, 1);
  const base::Bytes bytes(cube);
  // Six faces of 4 pixels each. Column 5 is in the second face, which is blue, and column 23 in
  // the last, which is red.
  EXPECT_EQ(SizeOfPicture(bytes.span()).width, 24);
  const Picture picture = DecodePicture(bytes.span());
  ASSERT_TRUE(picture.bitmap) << picture.error;
  EXPECT_EQ(picture.bitmap->Get(1, 1), 0xFFFF0000);
  EXPECT_EQ(picture.bitmap->Get(5, 1), 0xFF0000FF);
  EXPECT_EQ(picture.bitmap->Get(23, 3), 0xFFFF0000);
}

// Each file fails for one reason, and the error has to name it. With 3 and 2 the picture is 8 x 4
// and needs two blocks, but only one is there; 14 stands for a side of 16384.
TEST(PackedTextures, WhatCannotBeReadSaysWhy) {
  const std::string good = PackedTexture(3, 2, 2, {{kRedDxt, "", ""}}, 2);
  const struct {
    std::string file;
    const char* error;
  } cases[] = {
      {PackedTexture(3, 2, 2, {{"", "pvrtc", ""}}, 2), "PVRTC"},
      {PackedTexture(3, 2, 2, {{"", "", ""}}, 2), "empty"},
      {PackedTexture(3, 3, 2, {{kRedDxt, "", ""}}, 2), "size demands"},
      {PackedTexture(2, 2, 2, {{kRedDxt, "", ""}}, 2), "format 2"},
      {PackedTexture(0, 2, 2, {{kRedDxt, "", ""}}, 2), "format 0"},
      {PackedTexture(3, 14, 14, {{kRedDxt, "", ""}}, 2), "too big"},
      {good.substr(0, good.size() - 20), "too early"},
      {good.substr(0, 10), "no head"},
  };
  for (const auto& each : cases) {
    const Picture picture = DecodePicture(base::Bytes(each.file).span());
    EXPECT_FALSE(picture.bitmap);
    EXPECT_NE(picture.error.find(each.error), std::string::npos) << picture.error;
  }
}

// Compared with what graphics cards make of the same blocks.
TEST(Blocks, TheRarerFormsOfEtcAreAsCardsHaveThem) {
  const struct {
    std::uint8_t block[8];
    std::array<int, 3> first, last;
  } cases[] = {
      {{0x07, 0x35, 0xA2, 0x8E, 0x12, 0x34, 0xAB, 0xCD}, {0xD3, 0x4B, 0xB1}, {0xD3, 0x4B, 0xB1}},
      {{0x08, 0x07, 0xC3, 0x9F, 0x5A, 0x3C, 0x0F, 0x91}, {0x00, 0x00, 0x4E}, {0x3A, 0x29, 0xA0}},
      {{0x40, 0x20, 0x07, 0x83, 0x9C, 0x55, 0x2B, 0x7E}, {0x82, 0x20, 0x1C}, {0x3F, 0xA9, 0xCC}},
  };
  for (const auto& each : cases) {
    const auto rgba = UnpackBlocks(Blocks::Etc, each.block, 4, 4);
    for (std::size_t c = 0; c < 3; ++c) {
      EXPECT_EQ(rgba[c], each.first[c]);
      // The last of the 16 pixels starts at byte 15 x 4 = 60. Alpha is not compared.
      EXPECT_EQ(rgba[60 + c], each.last[c]);
    }
  }
}

}  // namespace
}  // namespace platform::draw2d
