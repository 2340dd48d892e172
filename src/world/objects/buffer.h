// buffer.h
// A buff or a debuff: changes its holder's strength while he has it, or does something to him once
// in each period.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "world/neighbours.h"

namespace world {

class Buffer : public base::Counted {
 public:
  enum Mode { kStats = 1, kPeriodic = 2 };  // any other: it only lasts
  struct Action {
    std::string attri;
    char op = '+';  // + * =
    double value = 0;
  };

  std::string id;
  std::vector<std::string> cover;  // ids of those that it replaces
  std::vector<Action> action;
  double leftTime = 0, leftTimeOrg = 0;  // frames of a period; 0: it stays until it is taken away
  int leftNum = 0;                       // periods left
  int mode = 0;
  base::Value effect;  // a particle, with `hideShadow`, `angle` and `overAction`
  base::Ref<ParticleEffect> effectPointer;

  base::Weak<SceneObject> attacker;  // credited with what it does
  int killScore = 0;
  std::optional<Vector> fightPos;
};

}  // namespace world
