#include "platform/app/picture/graphics.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <stdexcept>

namespace platform::app {

// A frame buffer as big as the window, for pictures that are kept.
struct Graphics::Buffer {
  Buffer(int width, int height) : width(width), height(height) {
    glGenFramebuffers(1, &frame);
    glGenRenderbuffers(2, parts);
    glBindFramebuffer(GL_FRAMEBUFFER, frame);
    glBindRenderbuffer(GL_RENDERBUFFER, parts[0]);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, parts[0]);
    glBindRenderbuffer(GL_RENDERBUFFER, parts[1]);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER,
                              parts[1]);
  }
  ~Buffer() {
    glDeleteFramebuffers(1, &frame);
    glDeleteRenderbuffers(2, parts);
  }
  Buffer(const Buffer&) = delete;
  Buffer& operator=(const Buffer&) = delete;

  int width, height;
  GLuint frame = 0, parts[2] = {};
};

Graphics::Graphics(const Surface& surface) : surface_(surface) {}
Graphics::~Graphics() = default;

int Graphics::width() const { return static_cast<int>(surface_.window().width); }
int Graphics::height() const { return static_cast<int>(surface_.window().height); }

Graphics::Viewport Graphics::viewport() const {
  const SurfaceRect view = surface_.inWindow();
  return {static_cast<int>(view.x), height() - static_cast<int>(view.y + view.height),
          static_cast<int>(view.width), static_cast<int>(view.height)};
}

void Graphics::BindTarget() const {
  const Viewport view = viewport();
  glBindFramebuffer(GL_FRAMEBUFFER, picture_ ? picture_->frame : 0);
  glViewport(view.x, view.y, view.width, view.height);
}

void Graphics::Clear(std::uint32_t rgb) const {
  BindTarget();
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
  glDepthMask(GL_TRUE);
  glStencilMask(0xFF);
  glDisable(GL_SCISSOR_TEST);
  glClearColor(0, 0, 0, 1);
  glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
  if (rgb == 0) return;
  const Viewport view = viewport();
  const auto channel = [&](int shift) { return static_cast<float>(rgb >> shift & 0xFF) / 255; };
  glEnable(GL_SCISSOR_TEST);
  glScissor(view.x, view.y, view.width, view.height);
  glClearColor(channel(16), channel(8), channel(0), 1);
  glClear(GL_COLOR_BUFFER_BIT);
  glDisable(GL_SCISSOR_TEST);
}

void Graphics::BeginPicture() {
  if (!ready()) throw std::logic_error("a picture without a graphics context");
  picture_ = std::make_unique<Buffer>(width(), height());
}

Pixels Graphics::EndPicture() {
  const std::unique_ptr<Buffer> picture = std::move(picture_);
  Pixels pixels{picture->width, picture->height, {}};
  const std::size_t row = std::size_t{4} * pixels.width;
  pixels.rgba.resize(row * pixels.height);
  glBindFramebuffer(GL_FRAMEBUFFER, picture->frame);
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  glReadPixels(0, 0, pixels.width, pixels.height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.rgba.data());
  for (int y = 0; y < pixels.height / 2; ++y) {  // OpenGL's rows begin at the bottom
    const auto top = pixels.rgba.begin() + row * y;
    std::swap_ranges(top, top + row, pixels.rgba.begin() + row * (pixels.height - 1 - y));
  }
  return pixels;
}

void Graphics::Created() {
  ++contexts_;
  lost_ = false;
  Dispatch("created");
}

void Graphics::Lost() {
  lost_ = true;
  Dispatch("lost");
}

}  // namespace platform::app
