// graphics.h
// The one OpenGL ES 3 context. Everything but drawing works without it. Dispatches "created" for
// each context, the first one too, and "lost" when what it held is gone.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "base/events/event.h"
#include "platform/app/picture/surface.h"

namespace platform::app {

// 32-bit pixels, rows from the top, colours multiplied by alpha.
struct Pixels {
  int width = 0, height = 0;
  std::vector<std::uint8_t> rgba;
};

class Graphics : public base::Dispatcher {
 public:
  explicit Graphics(const Surface& surface);
  ~Graphics() override;

  bool ready() const { return contexts_ > 0 && !lost_; }
  // Counts the contexts: what was made with another number is gone.
  int context() const { return contexts_; }

  // The picture's size: that of the window in pixels.
  int width() const;
  int height() const;
  // All colours of the picture, depth and stencil; black beside the surface. The loop does it.
  void Clear(std::uint32_t rgb) const;
  // Binds what the picture is drawn into, with the viewport of the surface: after work on frame
  // buffers of one's own.
  void BindTarget() const;
  // OpenGL's viewport of the surface, from the bottom left.
  struct Viewport {
    int x = 0, y = 0, width = 0, height = 0;
  };
  Viewport viewport() const;

  // Draws into a frame buffer of our own, as big as the window, and reads it.
  template <class DrawPicture>
  Pixels TakePicture(DrawPicture&& draw) {
    BeginPicture();
    draw();
    return EndPicture();
  }

  // What the window, or a test, tells.
  void Created();
  void Lost();

 private:
  void BeginPicture();
  Pixels EndPicture();

  struct Buffer;
  const Surface& surface_;
  std::unique_ptr<Buffer> picture_;
  int contexts_ = 0;
  bool lost_ = false;
};

}  // namespace platform::app
