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

// What a renderer is about to draw.
struct Preview {
  bool changed = true;  // since the last one
  bool covers = false;  // nothing of what lies below can be seen
  bool grows = false;   // there are new things, which may not be on the graphics card yet
};

class Renderer : public base::Counted {
 public:
  // Before anything else of a frame: keep the present state, to blend from.
  virtual void BeginFrame() = 0;
  // The renderer's share of a frame: frame events of its nodes, then its animation clock.
  virtual void Advance(double seconds) = 0;

  // A picture is worked out first, by all renderers, and drawn only when it differs from the last
  // one. Only in these two is there a graphics context. The target and its viewport are bound; all
  // other OpenGL state is as the last renderer left it.
  //
  // The state between the last two frames: 0 = the former, 1 = the newest.
  virtual Preview Prepare(double blend) = 0;
  // Draws what was prepared. Never clears colour.
  virtual void Draw() = 0;

  // For tests: adds the nodes of this name or text, in drawing order.
  virtual void Find(std::string_view /*nameOrText*/, std::vector<Found>& /*found*/) const {}

  // A renderer that is not drawn still advances.
  bool drawn = true;
};

}  // namespace platform::app
