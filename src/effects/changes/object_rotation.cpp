#include "effects/changes/object_rotation.h"

#include <cmath>
#include <limits>

#include "effects/changes/object_attri.h"
#include "world/objects/scene_object.h"

namespace effects {

using base::Ref;
using base::Value;
using platform::draw3d::Vec3;

namespace {

Vec3 AxisOf(const writing::ObjectRotation& rotation) {
  const Vec3 axis(rotation.normalX, rotation.normalY, rotation.normalZ);
  return axis == Vec3(0) ? Vec3(0, 1, 0) : glm::normalize(axis);
}

}  // namespace

ObjectRotation::ObjectRotation(world::World& world, const Ref<base::Host>& target,
                               const writing::ObjectRotation& rotation, base::Callback<> done)
    : StageEffect(world),
      target_(target),
      done_(std::move(done)),
      start_(float(target->GetProperty("x").toNumber()), float(target->GetProperty("y").toNumber()),
             float(target->GetProperty("z").toNumber())),
      point_(rotation.pointX.value_or(start_.x), rotation.pointY.value_or(start_.y),
             rotation.pointZ.value_or(start_.z)),
      normal_(AxisOf(rotation)),
      max_(rotation.max.value_or(std::numeric_limits<double>::quiet_NaN())),
      speed_(rotation.speed),
      repeat_(rotation.repeat) {
  if (!std::isnan(max_)) speed_ = max_ > 0 ? std::abs(speed_) : -std::abs(speed_);
  Run();
}

void ObjectRotation::Tick() {
  const Ref<base::Host> target = target_.Lock();
  if (!IsThere(target.get())) return End();
  bool isOver = false;
  angle_ += speed_;
  if (!std::isnan(max_) && (angle_ - max_) * (angle_ - speed_ - max_) <= 0) {
    angle_ = max_;
    max_ = -max_;
    speed_ = -speed_;
    isOver = !repeat_;
  }
  Place(*target);
  if (!isOver) return;
  const base::Callback<> done = done_;
  End();
  done();
}

void ObjectRotation::Place(base::Host& target) const {
  using namespace platform::draw3d;
  const Vec3 at = TransformPoint(AppendRotation(Mat4(1), float(angle_), normal_, point_), start_);
  if (auto* fighter = dynamic_cast<world::SceneObject*>(&target)) {
    fighter->SetPosition({at.x, at.y, at.z}, true);
    return;
  }
  target.SetProperty("x", at.x);
  target.SetProperty("y", at.y);
  target.SetProperty("z", at.z);
}

}  // namespace effects
