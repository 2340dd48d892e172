// stage_effect.h
// Something that runs with the ticks of the world until it is over, or until the stage is: whoever
// starts one gives it to a scope.
#pragma once

#include "base/life/scope.h"
#include "world/world.h"

namespace effects {

class StageEffect : public base::Task {
 protected:
  explicit StageEffect(world::World& world) : world_(world) {}

  void Run() {
    ticks_ = world_.scene.Listen(world::WorldEvent::ENTER_FRAME,
                                 {this, [this](base::Event&) { Tick(); }});
  }
  virtual void Tick() = 0;
  // It is over by itself.
  void End() {
    ticks_.Cancel();
    Finish();
  }
  void OnCancel() override { ticks_.Cancel(); }

  world::World& world_;

 private:
  base::Handle<> ticks_;
};

}  // namespace effects
