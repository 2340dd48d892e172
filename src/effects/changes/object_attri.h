// object_attri.h
// Leads a number of an object to another value by equal steps, and with "repeat" back and forth.
//
//   {"max": 1.5, "speed": 0.1, "repeat": true, "repeatNum": 2}
//
// Only the size of the speed counts. Without "max" the number changes until the stage ends.
#pragma once

#include <span>
#include <vector>

#include "base/events/callback.h"
#include "effects/stage_effect.h"
#include "writing/effects.h"

namespace effects {

class ObjectAttri final : public StageEffect {
 public:
  // All `names` take the same value, which begins as that of the first. Null when the object has no
  // such numbers. `done` is not called when the object goes before the end.
  static base::Ref<ObjectAttri> Make(world::World& world, const base::Ref<base::Host>& target,
                                     std::span<const std::string_view> names,
                                     const writing::Change& change, base::Callback<> done = {});

  ObjectAttri(world::World& world, const base::Ref<base::Host>& target,
              std::vector<const base::Property*> numbers, const writing::Change& change,
              base::Callback<> done);

 private:
  void Tick() override;
  bool Step();  // true: it is over

  base::Weak<base::Host> target_;
  std::vector<const base::Property*> numbers_;
  base::Callback<> done_;
  double start_, max_, value_, goal_, speed_;
  bool repeat_;
  int returns_;  // to the start that are left; below 0: for ever
};

// False for what a stage has released: it is still in somebody's hands, and must be left alone.
bool IsThere(base::Host* target);

}  // namespace effects
