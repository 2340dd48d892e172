#include "effects/changes/object_attri.h"

#include <cmath>
#include <limits>

#include "world/objects/display/display_object.h"

namespace effects {

using base::Property;
using base::Ref;
using base::Value;

namespace {

bool IsNumber(const Value& value) {
  return value.isNumber() || value.kind() == base::Kind::Bool;  // a yes counts as 1
}

}  // namespace

bool IsThere(base::Host* target) {
  const auto* object = dynamic_cast<world::DisplayObject*>(target);
  return target && (!object || object->valid());
}

Ref<ObjectAttri> ObjectAttri::Make(world::World& world, const Ref<base::Host>& target,
                                   std::span<const std::string_view> names,
                                   const writing::Change& change,
                                   base::Callback<> done) {
  std::vector<const Property*> numbers;
  for (const std::string_view name : names) {
    const Property* number = target ? target->Resolve(name) : nullptr;
    if (!number || !number->get || !number->set || !IsNumber(number->get(*target))) return {};
    numbers.push_back(number);
  }
  return base::MakeRef<ObjectAttri>(world, target, std::move(numbers), change, std::move(done));
}

ObjectAttri::ObjectAttri(world::World& world, const Ref<base::Host>& target,
                         std::vector<const Property*> numbers, const writing::Change& change,
                         base::Callback<> done)
    : StageEffect(world),
      target_(target),
      numbers_(std::move(numbers)),
      done_(std::move(done)),
      start_(numbers_.front()->get(*target).toNumber()),
      max_(change.max.value_or(std::numeric_limits<double>::quiet_NaN())),
      value_(start_),
      goal_(max_),
      speed_(std::abs(change.speed) * (max_ > start_ ? 1 : -1)),
      repeat_(change.repeat),
      returns_(change.repeatNum) {
  if (returns_ == 0) returns_ = 1;
  Run();
}

void ObjectAttri::Tick() {
  const Ref<base::Host> target = target_.Lock();
  if (!IsThere(target.get())) return End();
  const bool isOver = Step();
  for (const Property* number : numbers_) number->set(*target, value_);
  if (!isOver) return;
  const base::Callback<> done = done_;
  End();
  done();
}

bool ObjectAttri::Step() {
  value_ += speed_;
  if (std::isnan(max_) || (value_ - goal_) * (value_ - goal_ - speed_) > 0) return false;
  value_ = goal_;
  goal_ = goal_ == max_ ? start_ : max_;
  speed_ = -speed_;
  if (!repeat_) return true;
  return value_ == start_ && returns_ > 0 && --returns_ == 0;
}

}  // namespace effects
