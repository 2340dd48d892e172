/*
 * Keeps a frame buffer with its attachments at the size asked for. `Bind` must come before
 * drawing, reading or use as a texture: it builds the storage when the size or context has
 * changed, and otherwise only binds. Building either ends with a complete frame buffer or throws.
 */
#include "platform/draw2d/gpu/frame_buffer.h"

#include <GLES3/gl3.h>

#include <stdexcept>

namespace platform::draw2d::gpu {

FrameBuffer::FrameBuffer(Colour colour, Depth depth)
    : colourKind_(colour),
      depthKind_(depth),
      depth_(depth == Depth::Texture ? Object::Kind::Texture : Object::Kind::RenderBuffer) {}

void FrameBuffer::Bind(int width, int height) {
  // `Make` has to run even when the size is the same, because after a loss the stored size still
  // matches but the storage is gone.
  const bool fresh = frame_.Make();
  if (fresh || width != width_ || height != height_) {
    width_ = width;
    height_ = height;
    Build();
  }
  glBindFramebuffer(GL_FRAMEBUFFER, frame_.id());
  glViewport(0, 0, width_, height_);
}

void FrameBuffer::Build() {
  glBindFramebuffer(GL_FRAMEBUFFER, frame_.id());
  // Binding the new textures here leaves the units used for drawing as they were.
  glActiveTexture(GL_TEXTURE0 + kScratchUnit);
  if (colourKind_ == Colour::None) {
    constexpr GLenum kNone = GL_NONE;
    // Drawing would otherwise go to the first colour attachment, which does not exist here.
    glDrawBuffers(1, &kNone);
  } else {
    colour_.Delete();  // the storage of a texture is fixed
    colour_.Make();
    const GLenum format = colourKind_ == Colour::Bytes ? GL_RGBA8 : GL_RGBA16F;
    glBindTexture(GL_TEXTURE_2D, colour_.id());
    glTexStorage2D(GL_TEXTURE_2D, 1, format, width_, height_);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, colour_.id(), 0);
  }
  if (depthKind_ == Depth::Texture) {
    depth_.Delete();
    depth_.Make();
    glBindTexture(GL_TEXTURE_2D, depth_.id());
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT24, width_, height_);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, depth_.id(), 0);
  } else if (depthKind_ == Depth::Tested) {
    // The storage of a render buffer can be set again under the same name, so it is not deleted
    // first.
    depth_.Make();
    glBindRenderbuffer(GL_RENDERBUFFER, depth_.id());
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, width_, height_);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER,
                              depth_.id());
  }
  if (glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE) return;
  // The new size is already noted, so without this the next `Bind` would take the incomplete
  // buffer for a finished one. Deleted, it is built and checked again.
  frame_.Delete();
  throw std::runtime_error("this graphics card cannot draw into such a picture");
}

void FrameBuffer::BindColour(int unit) const {
  // This unit stays the active one afterwards.
  glActiveTexture(GL_TEXTURE0 + unit);
  glBindTexture(GL_TEXTURE_2D, colour_.id());
}

void FrameBuffer::BindDepth(int unit) const {
  glActiveTexture(GL_TEXTURE0 + unit);
  glBindTexture(GL_TEXTURE_2D, depth_.id());
}

std::vector<std::uint8_t> FrameBuffer::Read() {
  // Starting with `size_t` keeps the product out of `int`, which 30000 by 30000 pixels would
  // overflow.
  std::vector<std::uint8_t> pixels(std::size_t{4} * width_ * height_);
  glBindFramebuffer(GL_FRAMEBUFFER, frame_.id());
  // Rows follow each other without padding, whatever alignment was set before.
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  glReadPixels(0, 0, width_, height_, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  return pixels;
}

}  // namespace platform::draw2d::gpu
