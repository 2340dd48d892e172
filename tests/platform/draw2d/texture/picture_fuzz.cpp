// seeds: figures/built/[cs]*.png
// Whatever comes as a picture is one or an error, and what is one can be written again.
#include "platform/draw2d/texture/picture.h"
#include "tests/support/fuzz.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  using namespace platform::draw2d;
  const std::span<const std::uint8_t> bytes(data, size);
  const PictureSize head = SizeOfPicture(bytes);
  if (head.width * std::int64_t{head.height} > 1'000'000) return 0;  // time, not memory, is short
  const Picture picture = DecodePicture(bytes);
  if (picture.bitmap) EncodePng(*picture.bitmap);
  RawPicture(base::Bytes(bytes));
  return 0;
}
