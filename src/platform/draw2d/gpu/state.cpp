/*
 * Translates a description of blending, depth, culling, stencil and masks into GL calls, and
 * clears the bound target. The clears set the write masks they depend on, because glClear obeys
 * whatever the last `Apply` left.
 */
#include "platform/draw2d/gpu/state.h"

#include <GLES3/gl3.h>

namespace platform::draw2d::gpu {
namespace {

void Switch(GLenum what, bool on) {
  if (on) {
    glEnable(what);
  } else {
    glDisable(what);
  }
}

void SetBlend(State::Blend blend) {
  Switch(GL_BLEND, blend != State::Blend::None);
  switch (blend) {
    case State::Blend::None:
      return;
    case State::Blend::Alpha:
      // The source is multiplied already, hence GL_ONE: (0.5, 0, 0, 0.5) over white gives (1, 0.5,
      // 0.5, 1).
      return glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    case State::Blend::Add:
      return glBlendFunc(GL_ONE, GL_ONE);
    case State::Blend::Multiply:
      // The second factor keeps the target where the source is transparent.
      return glBlendFunc(GL_DST_COLOR, GL_ONE_MINUS_SRC_ALPHA);
    case State::Blend::Screen:
      return glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_COLOR);
    case State::Blend::Erase:
      return glBlendFunc(GL_ZERO, GL_ONE_MINUS_SRC_ALPHA);
  }
}

void SetStencil(const State::Stencil& stencil) {
  Switch(GL_STENCIL_TEST, stencil.mask != 0);
  // The stencil's write mask stays as it was, so `ClearDepth` sets its own.
  if (stencil.mask == 0) return;
  glStencilFunc(stencil.avoid ? GL_NOTEQUAL : GL_ALWAYS, stencil.value, stencil.mask);
  glStencilOp(GL_KEEP, GL_KEEP, stencil.write ? GL_REPLACE : GL_KEEP);
  glStencilMask(stencil.mask);
}

GLenum DepthTestOf(const State& state) {
  // Passes only what lies farther than the stored depth; `Apply` writes no depth for it, so what
  // hides it stays recorded.
  if (state.depth == State::Depth::Hidden) return GL_GREATER;
  return state.depthEqual ? GL_LEQUAL : GL_LESS;
}

}  // namespace

void State::Apply() const {
  SetBlend(blend);
  Switch(GL_DEPTH_TEST, depth != Depth::Off);
  glDepthMask(depth == Depth::Write);
  glDepthFunc(DepthTestOf(*this));
  Switch(GL_CULL_FACE, cull != Cull::None);
  if (cull != Cull::None) glCullFace(cull == Cull::Back ? GL_BACK : GL_FRONT);
  glFrontFace(clockwise ? GL_CW : GL_CCW);
  glColorMask(colour, colour, colour, colour && alpha);
  glDisable(GL_SCISSOR_TEST);
  SetStencil(stencil);
}

void ClearColour(float red, float green, float blue, float alpha) {
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);  // what was drawn last may have spared some
  glClearColor(red, green, blue, alpha);
  glClear(GL_COLOR_BUFFER_BIT);
}

void ClearDepth() {
  glDepthMask(GL_TRUE);
  // A narrower mask would leave the other stencil bits uncleared.
  glStencilMask(0xFF);
  glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
}

}  // namespace platform::draw2d::gpu
