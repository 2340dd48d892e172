// vibration_effect.h
// The device trembles in the player's hand, some times in a row.
#pragma once

#include <functional>

#include "effects/stage_effect.h"

namespace effects {

class VibrationEffect final : public StageEffect {
 public:
  // Each lasts so many ticks; one begins every `interval`.
  VibrationEffect(world::World& world, std::function<void(double ms)> vibrate, int ticks, int times,
                  int interval);

 private:
  void Tick() override;

  std::function<void(double ms)> vibrate_;
  int ticks_, times_, interval_;
  int made_ = 0, count_ = 0;
};

}  // namespace effects
