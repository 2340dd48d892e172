// surface.h
// The area that the game is laid out on, and the two spaces in which positions are given. They do
// not convert silently:
//
//   SurfacePoint  surface units: the GPU stages' roots, the 3D view, hit tests, stick and buttons
//   GamePoint     surface units / game scale: the classic layer, what UI callbacks report
//
// One unit is one window pixel until the surface is fixed. From then on the same surface is scaled
// into the window, centred, at the window's true resolution.
#pragma once

#include "base/events/event.h"

namespace platform::app {

struct SurfacePoint {
  double x = 0, y = 0;
  bool operator==(const SurfacePoint&) const = default;
};
struct GamePoint {
  double x = 0, y = 0;
  bool operator==(const GamePoint&) const = default;
};
struct SurfaceRect {
  double x = 0, y = 0, width = 0, height = 0;
  bool operator==(const SurfaceRect&) const = default;
};
struct Size {
  double width = 0, height = 0;
  bool operator==(const Size&) const = default;
};

// Dispatches "resize" when its size has changed; never again once it is fixed.
class Surface : public base::Dispatcher {
 public:
  explicit Surface(Size window) : window_(window), size_(window) {}

  Size size() const { return size_; }
  // From now on the size never changes.
  void Fix() { fixed_ = true; }
  bool fixed() const { return fixed_; }

  // Surface units per game unit; 1 until the device room has measured the screen.
  void SetGameScale(double x, double y) { gameScale_ = {x, y}; }
  Size gameScale() const { return gameScale_; }
  // "Show-all mode": the game is laid out in other units than those of the surface.
  bool showsAll() const { return gameScale_ != Size{1, 1}; }
  GamePoint ToGame(SurfacePoint point) const;
  SurfacePoint ToSurface(GamePoint point) const;

  // Where the surface stands in the window, in pixels from the top left corner. Renderers set their
  // viewport by `Graphics`, which knows it too.
  SurfaceRect inWindow() const;
  double pixelsPerUnit() const { return inWindow().width / size_.width; }
  SurfacePoint FromWindow(double x, double y) const;
  Size window() const { return window_; }
  // The window has another size, in pixels.
  void Resize(Size window);

 private:
  Size window_;
  Size size_;
  Size gameScale_{1, 1};
  bool fixed_ = false;
};

}  // namespace platform::app
