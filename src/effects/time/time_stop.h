// time_stop.h
// The whole world holds its breath: the weight of a heavy blow. It is a hold of its own, so its end
// never sets going what the player or a result has paused meanwhile.
#pragma once

#include "base/life/scope.h"

namespace world {
class World;
}

namespace effects {

class TimeStop {
 public:
  explicit TimeStop(world::World& world) : world_(world) {}
  ~TimeStop() { Release(); }

  // Leaves out exactly so many ticks; a new stop takes the place of the one that runs.
  void Play(int frames);
  void Release();

 private:
  world::World& world_;
  int left_ = 0;
  base::Handle<> hold_, frames_;
};

}  // namespace effects
