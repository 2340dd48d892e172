// acts.h
// What a hero of the hub can do, as the table "modelCon" tells it.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "hub/scene/particles.h"

namespace hub {

struct Act {
  std::string name;  // of the clip
  std::string sound;
  int soundFrame = 1;  // at which it begins
  std::optional<Particles::Play> partucle;
  int partucleFrame = 0;
};

struct Acts {
  explicit Acts(const base::Value& row = {});

  std::vector<Act> touchAct;  // the first one: he stands; the others: he was touched
  std::vector<Act> standAct;  // he is bored
  std::vector<Act> runAct;    // to the right, to the left

  Particles::Names effects() const;
};

}  // namespace hub
