// object_rotation.h
// Leads an object round an axis through a point; its own facing stays. With "repeat" it swings to
// one side and to the other.
//
//   {"pointX": 0, "pointZ": 0, "normalY": 1, "speed": 10, "max": 90}
//
// Missing coordinates of the point are the object's own; without a normal the axis is upright.
#pragma once

#include "base/events/callback.h"
#include "effects/stage_effect.h"
#include "platform/draw3d/scene/space.h"
#include "writing/effects.h"

namespace effects {

class ObjectRotation final : public StageEffect {
 public:
  // `target` has numbers x, y and z.
  ObjectRotation(world::World& world, const base::Ref<base::Host>& target,
                 const writing::ObjectRotation& rotation, base::Callback<> done = {});

 private:
  void Tick() override;
  void Place(base::Host& target) const;

  base::Weak<base::Host> target_;
  base::Callback<> done_;
  platform::draw3d::Vec3 start_, point_, normal_;
  double max_, speed_, angle_ = 0;  // degrees
  bool repeat_;
};

}  // namespace effects
