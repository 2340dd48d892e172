// screen_metrics.h
// How the game is laid out on a screen. One inside the range that screens are drawn for is used
// pixel by pixel; any other is divided into units of the smallest design ("show all").
#pragma once

#include "platform/app/picture/surface.h"

namespace device {

using platform::app::Size;

struct ScreenMetrics {
  Size realSize;         // pixels
  double minScale = 1;   // the same for both axes
  Size gameSize;         // whole units in which the UI is laid out
  Size gameScale{1, 1};  // pixels per unit
  Size stelvoSize;       // the larger of both, for each axis

  static ScreenMetrics Of(Size real, Size sizeBuild, Size sizeMax);
};

}  // namespace device
