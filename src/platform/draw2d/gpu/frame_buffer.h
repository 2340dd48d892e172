// frame_buffer.h
// A picture that is drawn into and then used as a texture.
//
//   buffer.Bind(512, 512);   // made anew when the size or the context has changed
//   ... draw ...
//   buffer.BindColour(0);
#pragma once

#include <cstdint>
#include <vector>

#include "platform/draw2d/gpu/context.h"

namespace platform::draw2d::gpu {

class FrameBuffer {
 public:
  enum class Colour { None, Bytes, Halves };  // halves: values beyond 0..1
  enum class Depth { None, Tested, Texture };

  explicit FrameBuffer(Colour colour = Colour::Bytes, Depth depth = Depth::None);

  // Draws into it from now on, over its whole size. Its content is undefined after a change of size
  // and after the loss of the context.
  void Bind(int width, int height);
  int width() const { return width_; }
  int height() const { return height_; }

  // As textures; the sampling is the caller's.
  void BindColour(int unit) const;
  void BindDepth(int unit) const;
  unsigned colourTexture() const { return colour_.id(); }

  // Rows from the bottom, red, green, blue, alpha.
  std::vector<std::uint8_t> Read();

 private:
  void Build();

  Colour colourKind_;
  Depth depthKind_;
  int width_ = 0, height_ = 0;
  Object frame_{Object::Kind::FrameBuffer};
  Object colour_{Object::Kind::Texture};
  Object depth_;
};

}  // namespace platform::draw2d::gpu
