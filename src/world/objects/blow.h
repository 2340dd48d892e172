// blow.h
// A blow that landed, and how attacker and victim tell of it.
#pragma once

#include <optional>

#include "world/neighbours.h"

namespace world {

struct Blow {
  SceneObject* attacker = nullptr;
  double life = 0;                  // that it takes; below 0 it heals
  std::optional<Vector> attackPos;  // where it hit
  double killScore = 0;
  bool buffer = false;  // no fist: a poison, a fire
  bool isCrit = false;
};

// The event "HIT" of the attacker and "HITED" of the victim.
struct HitReport : base::Event {
  HitReport(base::Name type, SceneObject& defencer, const Blow& blow)
      : Event(type), defencer(defencer), blow(blow) {}

  SceneObject& defencer;
  const Blow& blow;
};

}  // namespace world
