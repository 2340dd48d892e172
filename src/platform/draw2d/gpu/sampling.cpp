/*
 * Binds a GL sampler object, which overrides the texture's own filters and edges at that unit.
 * Each combination of the four switches has its own sampler, made at its first use and set up
 * again when its GL object is new.
 */
#include "platform/draw2d/gpu/sampling.h"

#include <GLES3/gl3.h>

#include <memory>

#include "platform/draw2d/gpu/context.h"

namespace platform::draw2d::gpu {

void Sampling::Bind(int unit) const {
  static auto* samplers = new std::unique_ptr<Object>[16];  // one for each combination
  // The switches are the bits of the index: smooth and repeat alone give 4 + 1 = 5.
  std::unique_ptr<Object>& sampler = samplers[compare * 8 + smooth * 4 + mipmaps * 2 + repeat];
  if (!sampler) sampler = std::make_unique<Object>(Object::Kind::Sampler);
  if (sampler->Make()) {
    const GLuint id = sampler->id();
    const GLint plain = smooth ? GL_LINEAR : GL_NEAREST;
    const GLint mipped = smooth ? GL_LINEAR_MIPMAP_LINEAR : GL_NEAREST_MIPMAP_NEAREST;
    const GLint edge = repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE;
    glSamplerParameteri(id, GL_TEXTURE_MAG_FILTER, plain);
    glSamplerParameteri(id, GL_TEXTURE_MIN_FILTER, mipmaps ? mipped : plain);
    glSamplerParameteri(id, GL_TEXTURE_WRAP_S, edge);
    glSamplerParameteri(id, GL_TEXTURE_WRAP_T, edge);
    if (compare) glSamplerParameteri(id, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
  }
  glBindSampler(unit, sampler->id());
}

}  // namespace platform::draw2d::gpu
