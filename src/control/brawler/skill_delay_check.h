// skill_delay_check.h
// A skill that was pressed too early: it is tried again when the hero begins his next action, if
// that is soon enough.
#pragma once

#include <functional>

#include "world/objects/scene_object.h"
#include "world/world.h"

namespace control {

class SkillDelayCheck {
 public:
  ~SkillDelayCheck() { Clear(); }

  // `byHand`: the waiting time counts from now, and not from an earlier press.
  void Reset(world::SceneObject& hero, double frames, bool byHand, std::function<void()> call) {
    if (byHand) pressed_ = hero.world.scene.currentFrame;
    call_ = std::move(call);
    hero_ = &hero;
    frames_ = frames;
    actions_.Cancel();
    actions_ = hero.Listen(world::WorldEvent::CHANGE_ACTION, [this](base::Event& event) {
      if (event.data["oldAction"].same(event.data["newAction"])) return;
      const world::SceneObject* hero = hero_.get();
      const bool isSoon = hero && hero->world.scene.currentFrame - pressed_ <= frames_;
      const std::function<void()> call = std::exchange(call_, nullptr);
      actions_.Cancel();
      if (isSoon && call) call();
    });
  }
  void Clear() {
    actions_.Cancel();
    call_ = nullptr;
  }

 private:
  base::Weak<world::SceneObject> hero_;
  std::function<void()> call_;
  double frames_ = 0;
  int pressed_ = 0;
  base::Handle<> actions_;
};

}  // namespace control
