// Whatever a packed texture says of itself, it is a picture or an error.
#include "platform/draw2d/texture/picture.h"
#include "tests/support/fuzz.h"
#include "tests/support/media/packed_texture.h"

FUZZ(input) {
  using namespace platform::draw2d;
  // Format 3 takes 8 bytes for 4 x 4 pixels, format 5 takes 16, with alpha and colour in 8 each.
  const std::string block(16, '\x5A');
  for (const std::string& sample :
       {PackedTexture(3, 2, 2, std::vector(3, std::vector<std::string>{block.substr(8), "", ""}), 0,
                      3),
        PackedTexture(5, 2, 2, {{"", "", "", block}}, 3),
        PackedTexture(0x85, 2, 2, std::vector(6, std::vector<std::string>{"", "", block}), 2)}) {
    const base::Bytes bytes(Patched(sample, input));
    const PictureSize head = SizeOfPicture(bytes.span());
    // Multiplied in 64 bits, since a patched head can claim sides whose product overflows an int.
    // Larger pictures are passed over before any pixel is unpacked.
    if (head.width * std::int64_t{head.height} > 1'000'000) continue;
    const Picture picture = DecodePicture(bytes.span());
    Require(picture.bitmap ? picture.bitmap->width() == head.width : !picture.error.empty());
  }
}
