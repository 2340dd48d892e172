#include "platform/app/picture/surface.h"

#include <algorithm>
#include <cmath>

namespace platform::app {

GamePoint Surface::ToGame(SurfacePoint point) const {
  return {point.x / gameScale_.width, point.y / gameScale_.height};
}

SurfacePoint Surface::ToSurface(GamePoint point) const {
  return {point.x * gameScale_.width, point.y * gameScale_.height};
}

SurfaceRect Surface::inWindow() const {
  const double scale = std::min(window_.width / size_.width, window_.height / size_.height);
  const double width = std::round(size_.width * scale), height = std::round(size_.height * scale);
  return {std::floor((window_.width - width) / 2), std::floor((window_.height - height) / 2), width,
          height};
}

SurfacePoint Surface::FromWindow(double x, double y) const {
  const SurfaceRect view = inWindow();
  return {(x - view.x) * size_.width / view.width, (y - view.y) * size_.height / view.height};
}

void Surface::Resize(Size window) {
  if (window.width < 1 || window.height < 1 || window == window_) return;
  window_ = window;
  if (fixed_) return;
  size_ = window;
  Dispatch("resize");
}

}  // namespace platform::app
