// sound_effect.h
// Which sound a record plays: one name, or several of which each has a weight.
//
//   {"className": {"punch1": 3, "punch2": {"weight": 1, "volume": 0.5}}, "volume": 0.8}
#pragma once

#include <string>

#include "base/numbers/random.h"
#include "writing/effects.h"

namespace effects {

struct SoundEffect {
  SoundEffect(const writing::Sound& written, base::Random& random);
  std::string name;  // "": silence
  double volume = 1;
};

}  // namespace effects
