// lie_obj_effect.h
// A fallen body blinks before it goes.
#pragma once

#include <functional>

#include "effects/stage_effect.h"
#include "world/objects/scene_object.h"

namespace effects {

class LieObjEffect final : public StageEffect {
 public:
  LieObjEffect(world::SceneObject& object, double ticks, std::function<void()> done)
      : StageEffect(object.world), object_(&object), ticks_(ticks), done_(std::move(done)) {
    Run();
  }

 private:
  void Tick() override {
    const base::Ref<world::SceneObject> object = object_.Lock();
    if (!object || !object->valid()) return End();
    constexpr int kRhythm = 8, kHidden = 2;  // ticks
    ++count_;
    object->SetVisible(count_ % kRhythm >= kHidden);
    if (count_ < ticks_) return;
    const auto done = std::move(done_);
    End();
    if (done) done();
    if (object->valid()) object->SetVisible(true);
  }

  base::Weak<world::SceneObject> object_;
  double ticks_;
  int count_ = 0;
  std::function<void()> done_;
};

}  // namespace effects
