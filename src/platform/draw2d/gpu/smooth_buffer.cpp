/*
 * Draws into render buffers with several samples a pixel, then resolves them into the texture of
 * `mean_`, which also remembers the size.
 */
#include "platform/draw2d/gpu/smooth_buffer.h"

#include <GLES3/gl3.h>

namespace platform::draw2d::gpu {
namespace {

constexpr int kSamples = 4;  // what every card can

void Attach(GLenum place, GLenum format, const Object& part, int width, int height) {
  glBindRenderbuffer(GL_RENDERBUFFER, part.id());
  glRenderbufferStorageMultisample(GL_RENDERBUFFER, kSamples, format, width, height);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, part.id());
}

}  // namespace

void SmoothBuffer::Bind(int width, int height) {
  // Worked out before `mean_` takes the new size, or a change would go unseen and the storage
  // would keep the old one.
  const bool fresh = frame_.Make() || width != mean_.width() || height != mean_.height();
  mean_.Bind(width, height);
  glBindFramebuffer(GL_FRAMEBUFFER, frame_.id());
  if (!fresh) return;
  colour_.Make();
  depth_.Make();
  Attach(GL_COLOR_ATTACHMENT0, GL_RGBA8, colour_, width, height);
  Attach(GL_DEPTH_STENCIL_ATTACHMENT, GL_DEPTH24_STENCIL8, depth_, width, height);
}

void SmoothBuffer::Finish() {
  mean_.Bind(width(), height());
  // Replaces only the side that is read; the blit then resolves the samples into `mean_`.
  glBindFramebuffer(GL_READ_FRAMEBUFFER, frame_.id());
  glBlitFramebuffer(0, 0, width(), height(), 0, 0, width(), height(), GL_COLOR_BUFFER_BIT,
                    GL_NEAREST);
}

}  // namespace platform::draw2d::gpu
