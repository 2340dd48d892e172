// sampling.h
// How a texture is read. It belongs to whoever draws, not to the texture.
#pragma once

namespace platform::draw2d::gpu {

struct Sampling {
  bool smooth = true;
  bool mipmaps = false;  // the texture must have them; `Texture::Bind` sees to it
  bool repeat = false;   // goes on beyond the edges
  bool compare = false;  // a depth picture answers 1 where the third coordinate is not behind it

  // For whatever texture stands at this unit, from now on.
  void Bind(int unit) const;
};

}  // namespace platform::draw2d::gpu
