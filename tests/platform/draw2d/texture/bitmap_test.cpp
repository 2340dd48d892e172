/*
 * Checks how bitmaps share, copy, scale and limit their pixels, with colours written as ARGB.
 */
#include "platform/draw2d/texture/bitmap.h"

#include <gtest/gtest.h>

#include "base/events/error.h"

namespace platform::draw2d {
namespace {

TEST(Bitmap, CopiesShareTheirPixelsUntilOneIsWritten) {
  const auto bitmap = MakeRef<Bitmap>(4, 4, 0x80112233);
  const auto copy = bitmap->Clone();
  EXPECT_EQ(copy->pixels(), bitmap->pixels());
  copy->Set(1, 2, 0xFF0000FF);
  EXPECT_EQ(copy->Get(1, 2), 0xFF0000FF);
  EXPECT_EQ(bitmap->Get(1, 2), 0x80112233);
  // Writing outside of the bitmap does nothing, and reading there gives 0.
  copy->Set(9, 9, 1);
  EXPECT_EQ(copy->Get(-1, 0), 0u);
  const auto opaque = MakeRef<Bitmap>(1, 1, 0x123456, Bitmap::Alpha::Opaque);
  EXPECT_EQ(opaque->Get(0, 0), 0xFF123456);
}

TEST(Bitmap, WhatLiesOutsideOfTheSourceLeavesTheTarget) {
  const auto source = MakeRef<Bitmap>(2, 2, 0xFFAAAAAA), target = MakeRef<Bitmap>(4, 4, 0xFF000000);
  // The area starts one pixel before the source, so its pixel (0, 0) lands on (1, 1) and the 2 x 2
  // pixels end at (2, 2).
  target->Copy(*source, {-1, -1, 10, 10}, {0, 0});
  EXPECT_EQ(target->Get(0, 0), 0xFF000000);
  EXPECT_EQ(target->Get(1, 1), 0xFFAAAAAA);
  EXPECT_EQ(target->Get(3, 3), 0xFF000000);
  target->Copy(*target, {1, 1, 2, 2}, {2, 2});  // of itself
  EXPECT_EQ(target->Get(3, 3), 0xFFAAAAAA);
  target->CopyChannel(*source, {0, 0, 2, 2}, {0, 0}, Bitmap::Channel::Red, Bitmap::Channel::Alpha);
  EXPECT_EQ(target->Get(0, 0), 0xAA000000);
}

TEST(Bitmap, ScalesWithoutDarkEdges) {
  const auto bitmap = MakeRef<Bitmap>(8, 8);
  bitmap->Fill({0, 0, 4, 8}, 0xFFFFFFFF);  // beside transparent black
  const auto half = bitmap->Scaled(3, 3);
  // The middle column covers 2.67 to 5.33 of the 8, half of it white. Only alpha may drop to 128:
  // mixing in the colour of transparent pixels would make it grey.
  EXPECT_EQ(half->Get(1, 1) & 0xFFFFFF, 0xFFFFFFu);
  EXPECT_NEAR(half->Get(1, 1) >> 24, 128, 1);
}

TEST(Bitmap, SizesAreBounded) {
  EXPECT_THROW(Bitmap(0, 5), base::DataError);
  EXPECT_THROW(Bitmap(8193, 1), base::DataError);
  // Each side is allowed by itself; it is the area that is too large.
  EXPECT_THROW(Bitmap(8192, 8192), base::DataError);
}

}  // namespace
}  // namespace platform::draw2d
