// def_res_obj.h
// What is measured in frames was written for 30 frames a second. These factors turn it into ticks
// of a world that runs at another rate.
#pragma once

#include "base/time/frames.h"

namespace world {

struct DefResObj {
  static constexpr int frameStateTime = 30, standFrameRate = 30;
  static constexpr double standPeriod = 1000.0 / 30;  // ms of a written frame

  explicit DefResObj(double frameTime = base::Frames::kRate)
      : frameTime(frameTime),
        framePeriod(1000 / frameTime),
        frameRateScale(frameTime / standFrameRate),
        realFrameRate(standFrameRate / frameTime) {}

  double frameTime;       // ticks a second
  double framePeriod;     // ms of a tick
  double frameRateScale;  // ticks of a written frame
  double realFrameRate;   // written frames of a tick
};

}  // namespace world
