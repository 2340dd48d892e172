// kinds.h
// What an effect record does, by its "id": each kind of writing/effects.h has a function `Play`.
#pragma once

#include "effects/effect_manager.h"

namespace effects {

// One record of a list that is being played.
struct Playing {
  EffectManager& effects;
  const base::Value& record;
  const world::EffectContext& context;
  base::Host* source;  // who sets it off; null: nobody
  double& life;        // ticks that a particle record of the list has named; 0: none yet
};

struct Kind {
  void (*play)(const Playing& playing) = nullptr;
  bool masterOnly = false;  // nothing happens when somebody else than the hero sets it off
};
// Null for an unknown one.
const Kind* KindOf(std::string_view id);

}  // namespace effects
