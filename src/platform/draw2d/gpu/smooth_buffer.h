// smooth_buffer.h
// A frame buffer whose edges are smooth: it keeps four samples of each pixel, with depth and
// stencil, and makes a texture of their mean.
//
//   buffer.Bind(1136, 640);
//   ... draw ...
//   buffer.Finish();
//   buffer.BindColour(0);
#pragma once

#include "platform/draw2d/gpu/frame_buffer.h"

namespace platform::draw2d::gpu {

class SmoothBuffer {
 public:
  // Draws into it from now on, over its whole size.
  void Bind(int width, int height);
  int width() const { return mean_.width(); }
  int height() const { return mean_.height(); }

  // Ends drawing; afterwards another frame buffer must be bound.
  void Finish();
  void BindColour(int unit) const { mean_.BindColour(unit); }

 private:
  Object frame_{Object::Kind::FrameBuffer};
  Object colour_{Object::Kind::RenderBuffer};
  Object depth_{Object::Kind::RenderBuffer};
  FrameBuffer mean_;
};

}  // namespace platform::draw2d::gpu
