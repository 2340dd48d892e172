// programs.h
// All programs of the 3D room. They are built at start-up, and none is built later: whatever a
// material is asked to show is a matter of numbers.
#pragma once

#include <deque>

#include "platform/draw2d/gpu/program.h"
#include "platform/draw3d/material/look.h"

namespace platform::draw3d {

class Programs {
 public:
  Programs();

  // True when they had to be built, as the graphics context is new. Throws what the compiler says.
  bool Build();
  int count() const { return static_cast<int>(pieces_.size() + particles_.size()) + 1; }

  enum class Shape : std::uint8_t { Outline, XRay, XRayEdge, Shadow };
  draw2d::gpu::Program& surface(Finish finish, bool skinned);
  draw2d::gpu::Program& shape(Shape shape, bool skinned);
  draw2d::gpu::Program& particles(bool scrolling) { return particles_[scrolling]; }
  draw2d::gpu::Program& overlay() { return overlay_; }

  // Where they look for their pictures.
  enum Unit : int { kPicture, kShadows, kBumps, kSurroundings, kMasks = kSurroundings + 2 };

 private:
  void Add(const char* name, const char* fragment, std::vector<std::string> switches);

  std::deque<draw2d::gpu::Program> pieces_;     // finishes, then shapes; each rigid, then skinned
  std::deque<draw2d::gpu::Program> particles_;  // still, then scrolling pictures
  draw2d::gpu::Program overlay_;
  int context_ = 0;
};

}  // namespace platform::draw3d
