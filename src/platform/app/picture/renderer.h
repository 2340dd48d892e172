// renderer.h
// Something that draws into the one picture: a 2D stage or the 3D view. The application advances 30
// times a second; pictures are drawn at the display's rate, between the last two frames.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/life/ref.h"
#include "platform/app/picture/surface.h"

namespace platform::app {

// A node as a test sees it.
struct Found {
  std::string stage, name, className, text;
  SurfaceRect area;
  bool visible = false;  // itself and everything above it
};

class Renderer : public base::Counted {
 public:
  // Before anything else of a frame: keep the present state, to blend from.
  virtual void BeginFrame() = 0;
  // The renderer's share of a frame: frame events of its nodes, then its animation clock.
  virtual void Advance(double seconds) = 0;
  // Draws the state between the last two frames: 0 = the former, 1 = the newest. Only here is there
  // a graphics context. The target and its viewport are bound; all other OpenGL state is as the
  // last renderer left it. Never clears colour.
  virtual void Draw(double blend) = 0;

  // For tests: adds the nodes of this name or text, in drawing order.
  virtual void Find(std::string_view /*nameOrText*/, std::vector<Found>& /*found*/) const {}

  // A renderer that is not drawn still advances.
  bool drawn = true;
};

}  // namespace platform::app
