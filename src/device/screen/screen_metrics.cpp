/*
 * Derives the UI's units and their scale from the screen's size and the range of designs. The
 * results build on each other: reference, smaller scale, whole units, then the exact scale of each
 * axis.
 */
#include "device/screen/screen_metrics.h"

#include <algorithm>
#include <cmath>

namespace device {

ScreenMetrics ScreenMetrics::Of(Size real, Size sizeBuild, Size sizeMax) {
  const bool asDrawn = real.width >= sizeBuild.width && real.width <= sizeMax.width &&
                       real.height >= sizeBuild.height && real.height <= sizeMax.height;
  const Size reference = asDrawn ? real : sizeBuild;
  ScreenMetrics metrics;
  metrics.realSize = real;
  // Inside the range this is 1. For 2400 x 1280 outside it and a design of 1136 x 640 it is 2,
  // which gives 1200 x 640 units.
  metrics.minScale = std::min(real.width / reference.width, real.height / reference.height);
  // The smaller axis is the reference's, though the division may miss it by a hair.
  const auto units = [&](double pixels) { return std::floor(pixels / metrics.minScale + 1e-9); };
  metrics.gameSize = {units(real.width), units(real.height)};
  // Taken from the rounded units, so that they fill the screen exactly.
  metrics.gameScale = {real.width / metrics.gameSize.width, real.height / metrics.gameSize.height};
  metrics.stelvoSize = {std::max(real.width, metrics.gameSize.width),
                        std::max(real.height, metrics.gameSize.height)};
  return metrics;
}

}  // namespace device
