/*
 * Hangs a texture on a frame buffer that is bound for reading only, and restores the earlier
 * binding at the end. All instances share that one frame buffer, so only one may stand at a time.
 */
#include "platform/draw2d/gpu/read_from.h"

#include <GLES3/gl3.h>

#include "platform/draw2d/gpu/context.h"

namespace platform::draw2d::gpu {

ReadFrom::ReadFrom(unsigned texture, int layer) {
  static auto* buffer = new Object(Object::Kind::FrameBuffer);
  buffer->Make();
  glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &before_);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, buffer->id());
  if (layer < 0) {
    glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
  } else {
    glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, texture, 0, layer);
  }
}

ReadFrom::~ReadFrom() {
  // Detached, so that the shared frame buffer keeps no hold on the texture.
  glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, 0, 0);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, before_);
}

}  // namespace platform::draw2d::gpu
