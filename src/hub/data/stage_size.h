// stage_size.h
// The screen as the hub is laid out on it: in surface units, by a design of 1136 x 640.
#pragma once

#include <algorithm>

#include "device/system/equipment.h"

namespace hub {

struct StageSize {
  double width = 1136, height = 640;
  double sx = 1, sy = 1;  // surface units for each unit of the design
  double s = 1;           // the smaller one: by it things grow without being bent

  static StageSize Of(const device::Equipment& equipment) {
    const auto real = equipment.realSize();
    const double sx = real.width / 1136, sy = real.height / 640;
    return {real.width, real.height, sx, sy, std::min(sx, sy)};
  }
};

}  // namespace hub
