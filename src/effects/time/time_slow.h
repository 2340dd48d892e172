// time_slow.h
// Slow motion, one at a time. The special mode keeps its own pace, so it allows none.
#pragma once

#include <functional>

namespace world {
class World;
}

namespace effects {

class TimeSlow {
 public:
  explicit TimeSlow(world::World& world) : world_(world) {}
  ~TimeSlow() { Release(); }

  // Figures pass `frameRate` written frames a second while `duration` of them go by at full speed.
  void Play(double frameRate, double duration);
  void SetIgnore(bool ignore);  // ends the one that runs
  void Release();

  // Particles keep pace: told the share of the full speed.
  std::function<void(double factor)> changed;

 private:
  world::World& world_;
  bool ignore_ = false;
  int end_ = 0;  // the delayed call; 0: none runs
};

}  // namespace effects
