// sampling.h
// How a texture is read. It belongs to whoever draws, not to the texture.
#pragma once

namespace platform::draw2d::gpu {

struct Sampling {
  bool smooth = true;
  bool mipmaps = false;  // makes them when the texture has none
  bool repeat = false;   // goes on beyond the edges

  // For the texture at this unit, from now on.
  void Bind(int unit) const;
};

}  // namespace platform::draw2d::gpu
