// Whatever a sheet says of its pictures, each of them is a part of the sheet or has no area.
#include "platform/draw2d/texture/atlas.h"
#include "tests/support/fuzz.h"

FUZZ(input) {
  using namespace platform::draw2d;
  static const auto texture = Texture::Make(base::MakeRef<Bitmap>(64, 32));
  const std::string sample =
      "<TextureAtlas imagePath='a.png'><SubTexture name='a' x='1' y='2' width='30' height='20' "
      "frameX='-3' frameY='-4' frameWidth='40' frameHeight='30' scale='2'/>"
      "<SubTexture name='b' x='40' y='0' width='24' height='32'/></TextureAtlas>";
  for (const std::string& sheet : {std::string(input), Patched(sample, input)}) {
    const auto atlas = base::MakeRef<Atlas>(texture, sheet);
    for (const std::string& name : atlas->List()) atlas->Get(name)->ToBitmap();
  }
}
