/*
 * Writes pictures as PNG and JPEG, reads them back, and feeds the decoder files that are cut,
 * forged or far larger than they look. DecodePicture gives either a bitmap or an error text, while
 * SizeOfPicture reads the size alone. Given workers, DecodePicture answers through a callback,
 * which runs once the workers are settled. Several tests build their files by hand from PngChunk,
 * or change single bytes of encoded ones.
 */
#include "platform/draw2d/texture/picture.h"

#include <gtest/gtest.h>
#include <sys/resource.h>

#include "base/codec/codec.h"
#include "base/time/time.h"

namespace platform::draw2d {
namespace {

Ref<Bitmap> Colourful() {
  auto bitmap = MakeRef<Bitmap>(40, 20, 0xFF3060C0);
  bitmap->Fill({0, 0, 20, 20}, 0x80FF8000);
  return bitmap;
}

TEST(Picture, PngKeepsEveryPixel) {
  const auto bitmap = Colourful();
  const auto bytes = EncodePng(*bitmap);
  const Picture picture = DecodePicture(bytes->span());
  ASSERT_TRUE(picture.bitmap) << picture.error;
  EXPECT_EQ(picture.bitmap->Get(3, 3), 0x80FF8000);
  EXPECT_EQ(picture.bitmap->Get(30, 3), 0xFF3060C0);
  EXPECT_EQ(SizeOfPicture(bytes->span()).width, 40);
}

TEST(Picture, JpegKeepsTheLook) {
  const auto bytes = EncodeJpeg(*Colourful());
  const Picture picture = DecodePicture(bytes->span());
  ASSERT_TRUE(picture.bitmap) << picture.error;
  // In the opaque right half, well away from the edge at 20 where JPEG blurs the colours. The
  // packing is lossy, hence the tolerance.
  const std::uint32_t pixel = picture.bitmap->Get(32, 8);
  EXPECT_NEAR(pixel >> 16 & 0xFF, 0x30, 12);
  EXPECT_NEAR(pixel & 0xFF, 0xC0, 12);
  EXPECT_EQ(SizeOfPicture(bytes->span()).height, 20);
}

TEST(Picture, BrokenOnesAreErrors) {
  const auto png = EncodePng(*Colourful()), jpeg = EncodeJpeg(*Colourful());
  auto huge = EncodePng(*MakeRef<Bitmap>(1, 1));
  // The width stands in bytes 16 to 19, highest first, behind the signature and the length and
  // type of the chunk. It turns from 1 into 0x7F01, which is 32513.
  huge->vector()[18] = 0x7F;  // its width
  const std::span<const std::uint8_t> cases[] = {{},
                                                 png->span().first(30),
                                                 png->span().first(png->size() / 2),
                                                 jpeg->span().first(jpeg->size() / 2),
                                                 huge->span()};
  for (const auto& bytes : cases) {
    const Picture picture = DecodePicture(bytes);
    EXPECT_FALSE(picture.bitmap);
    EXPECT_FALSE(picture.error.empty());
  }
}

// The highest use of memory so far, which never sinks; only a new peak changes it. Linux counts it
// in kilobytes.
long PeakKilobytes() {
  rusage usage{};
  getrusage(RUSAGE_SELF, &usage);
  return usage.ru_maxrss;
}

// Takes the four letters of the type with the data behind them. The length counts the data alone,
// hence the 4 less, while the checksum covers type and data but not the length. Anything shorter
// than four bytes would make the length wrap around.
std::string PngChunk(const std::string& typeAndData) {
  base::Bytes chunk;
  chunk.WriteU32(std::uint32_t(typeAndData.size() - 4));
  chunk.Write(typeAndData);
  chunk.WriteU32(base::Crc32(chunk.span().subspan(4)));
  return std::string(chunk.view());
}

TEST(Picture, APngOf16BitsAColourIsAsBrightAsOneOf8) {
  // A filter byte of 0, then red, green and blue in two bytes each. 0x3030 is 257 x 0x30, so it is
  // exactly 0x30 in 8 bits.
  base::Bytes pixels(std::string("\0\x30\x30\x60\x60\xC0\xC0", 7));
  base::Deflate(pixels);
  const base::Bytes file("\x89PNG\r\n\x1A\n" +
                         PngChunk(std::string("IHDR\0\0\0\1\0\0\0\1\x10\2\0\0\0", 17)) +
                         PngChunk("IDAT" + std::string(pixels.view())) + PngChunk("IEND"));
  const Picture picture = DecodePicture(file.span());
  ASSERT_TRUE(picture.bitmap) << picture.error;
  EXPECT_EQ(picture.bitmap->Get(0, 0), 0xFF3060C0);
}

TEST(Picture, ASmallFileTakesLittleMemory) {
  constexpr std::size_t kFirst = 8, kHead = 25;  // where the first chunk stands, and its size
  // Texts beside the pixels that unpack to 7 MB each.
  base::Bytes text(std::string(7'000'000, 'a'));
  base::Deflate(text);
  std::string stuffed(EncodePng(*Colourful())->view());
  const std::string chunk = PngChunk(std::string("zTXta\0\0", 7) + std::string(text.view()));
  // Put right behind the head chunk, at byte 33. Unpacking all 60 would take 420 MB.
  for (int i = 0; i < 60; ++i) stuffed.insert(kFirst + kHead, chunk);
  // Small ones that say to be 7937 x 7937.
  std::string boaster(EncodePng(*MakeRef<Bitmap>(1, 1))->view());
  const std::string head("IHDR\0\0\x1F\1\0\0\x1F\1\x8\6\0\0\0", 17);
  boaster.replace(kFirst, kHead, PngChunk(head));

  std::string jpeg(EncodeJpeg(*Colourful())->view());
  // Behind the marker come two bytes of length and one of precision, then height and width. 0x1F01
  // is 7937.
  jpeg.replace(jpeg.find("\xFF\xC0") + 5, 4, "\x1F\1\x1F\1");

  // Measured after the files are made, so that building them does not count. At four bytes a
  // pixel, one picture of 7937 x 7937 would take about 252 MB.
  const long before = PeakKilobytes();
  const base::Bytes small(stuffed);
  EXPECT_EQ(SizeOfPicture(small.span()).width, 40);
  EXPECT_TRUE(DecodePicture(small.span()).bitmap);
  for (const std::string& file : {boaster, jpeg}) {
    const base::Bytes big(file);
    EXPECT_EQ(SizeOfPicture(big.span()).width, 7937);
    EXPECT_FALSE(DecodePicture(big.span()).bitmap);
  }
  EXPECT_LT(PeakKilobytes() - before, 50'000);
}

TEST(Picture, TheAnswerComesOnceAndLater) {
  base::ManualClock clock;
  base::Time time(clock);
  int answers = 0, errors = 0;
  const auto count = [&](const Picture& picture) { ++(picture.bitmap ? answers : errors); };
  DecodePicture(time.workers, EncodePng(*Colourful()), count);
  DecodePicture(time.workers, MakeRef<base::Bytes>("no picture"), count);
  DecodePicture(time.workers, nullptr, count);
  DecodePicture(time.workers, EncodePng(*Colourful()), count).Cancel();
  // Even missing data is not answered during the call. After Settle there are three answers to
  // four calls: the cancelled one stays silent.
  EXPECT_EQ(answers + errors, 0);
  time.workers.Settle();
  EXPECT_EQ(answers, 1);
  EXPECT_EQ(errors, 2);
}

TEST(Picture, RawPixelsHaveTheirSizeAtTheEnd) {
  // Two pixels of four bytes, then height 1 and width 2. The first byte of a pixel is dropped, so
  // the 9 leaves alpha at 0xFF.
  const std::vector<std::uint8_t> bytes = {0, 1, 2, 3, 9, 4, 5, 6, 0, 1, 0, 2};
  const auto bitmap = RawPicture(base::Bytes(bytes));
  ASSERT_TRUE(bitmap);
  EXPECT_EQ(bitmap->width(), 2);
  EXPECT_EQ(bitmap->Get(1, 0), 0xFF040506);
  // Too short for a size, a height of 0, one pixel where two are due, and 65535 pixels with none
  // there.
  for (const auto& wrong : {std::vector<std::uint8_t>{0, 1},
                            {0, 0, 0, 2},
                            {1, 2, 3, 4, 0, 1, 0, 2},
                            {0xFF, 0xFF, 0, 1}}) {
    EXPECT_FALSE(RawPicture(base::Bytes(wrong)));
  }
}

}  // namespace
}  // namespace platform::draw2d
