/*
 * Tells objects on the card whether the context they were made in is still there. One record for
 * the whole process follows the attached graphics and gives each context it meets a new number. An
 * object notes that number when it is made and counts as alive only while the number is current.
 * After a loss, objects therefore need no message: their next `Make` creates them again.
 */
#include "platform/draw2d/gpu/context.h"

#include <GLES3/gl3.h>

#ifdef __GLIBC__
#include <malloc.h>
#endif

#include <string_view>
#include <utility>

#include "platform/app/picture/graphics.h"

namespace platform::draw2d::gpu {
namespace {

struct Current {
  base::Weak<app::Graphics> graphics;
  int seen = 0;  // its own count of contexts
  int number = 0;
  bool canBeLost = false;
};

Current& current() {
  static auto* current = new Current;  // outlives everything that asks at the exit
  return *current;
}

}  // namespace

void Attach(app::Graphics& graphics) {
  Current& now = current();
  // Attaching the same graphics again must not reset the count, or all living objects would seem
  // lost.
  if (now.graphics.get() == &graphics) return;
  now.graphics = &graphics;
  // Two graphics may have equal counts of their own; forgetting the old count keeps the new
  // context from passing for the old one.
  now.seen = 0;
}

int context() {
  Current& now = current();
  const app::Graphics* graphics = now.graphics.get();
  // The number is kept while the graphics are not ready, so objects are alive again if the same
  // context returns.
  if (!graphics || !graphics->ready()) return 0;
  if (now.seen != graphics->context()) {
    now.seen = graphics->context();
    ++now.number;
  }
  return now.number;
}

bool DrawsOnProcessor() {
  const auto* text = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  // Without a context the name is null, which a string view must not be made from.
  const std::string_view name = text ? text : "";
  for (const char* known : {"llvmpipe", "softpipe", "SwiftShader", "Software", "Basic Render"}) {
    if (name.find(known) != name.npos) return true;
  }
  return false;
}

void KeepMemoryAtHand() {
#ifdef __GLIBC__
  constexpr int kMegabyte = 1 << 20;
  // Blocks below 4 MB now come from the heap instead of a mapping of their own, and the free end
  // of the heap is given back only beyond 64 MB.
  mallopt(M_MMAP_THRESHOLD, 4 * kMegabyte);
  mallopt(M_TRIM_THRESHOLD, 64 * kMegabyte);
#endif
}

void BeginWithWhatIsThere() { glFlush(); }

bool contextCanBeLost() { return current().canBeLost; }
void SetContextCanBeLost(bool can) { current().canBeLost = can; }

// The test for 0 matters without a context: a new object's context is 0 as well and would match.
bool Object::alive() const { return id_ != 0 && context_ == context(); }

bool Object::Make() {
  if (alive()) return false;
  // A name from a lost context is simply overwritten, as it went away with that context.
  context_ = context();
  switch (kind_) {
    case Kind::Texture:
      glGenTextures(1, &id_);
      break;
    case Kind::Buffer:
      glGenBuffers(1, &id_);
      break;
    case Kind::VertexArray:
      glGenVertexArrays(1, &id_);
      break;
    case Kind::FrameBuffer:
      glGenFramebuffers(1, &id_);
      break;
    case Kind::RenderBuffer:
      glGenRenderbuffers(1, &id_);
      break;
    case Kind::Sampler:
      glGenSamplers(1, &id_);
      break;
    case Kind::Program:
      id_ = glCreateProgram();
      break;
  }
  return true;
}

void Object::Delete() {
  // After a loss the same name may belong to another object in the new context, so it is only
  // forgotten, not deleted.
  if (alive()) {
    switch (kind_) {
      case Kind::Texture:
        glDeleteTextures(1, &id_);
        break;
      case Kind::Buffer:
        glDeleteBuffers(1, &id_);
        break;
      case Kind::VertexArray:
        glDeleteVertexArrays(1, &id_);
        break;
      case Kind::FrameBuffer:
        glDeleteFramebuffers(1, &id_);
        break;
      case Kind::RenderBuffer:
        glDeleteRenderbuffers(1, &id_);
        break;
      case Kind::Sampler:
        glDeleteSamplers(1, &id_);
        break;
      case Kind::Program:
        glDeleteProgram(id_);
        break;
    }
  }
  id_ = 0;
}

void Object::Swap(Object& other) {
  std::swap(id_, other.id_);
  std::swap(context_, other.context_);
}

}  // namespace platform::draw2d::gpu
