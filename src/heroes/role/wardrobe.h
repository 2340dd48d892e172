// wardrobe.h
// How far a hero and his clothes have come, and what the next step costs, by the player's record
// and the tables: nothing here is drawn.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "core/player/heroes.h"

namespace core {
class GameManager;
}

namespace heroes {

using base::Value;
using core::Clothing;

// One thing that a forge or a skill costs.
struct NeedProp {
  std::string className, url;  // its picture: one of the atlases, or a file
  int num = 0;
  bool propEnough = false;
  std::string info;  // what it is, and where it is found
};

// By these everything of a hero is counted, in this order.
inline constexpr std::array<const char*, 4> kProperties = {"life", "atk", "def", "crit"};

// What a clothing has reached, and what that adds to the clothing and to the hero himself.
struct LevelGains {
  int level = 0;  // as it is shown
  std::array<int, 4> clothing{}, hero{};
};

struct Experience {
  int has = 0, needs = 0;  // of this level; at the last one both are the same
};

class Wardrobe {
 public:
  explicit Wardrobe(core::GameManager& game) : game_(game) {}

  bool IsFull(const Clothing& clothing) const;
  Experience ExperienceOf(const Clothing& clothing) const;
  Experience ExperienceOf(const core::Hero& hero) const;
  LevelGains GainsOf(const Clothing& clothing, int formerLevel) const;
  std::vector<NeedProp> Needs(const Value& costs, int souls) const;

 private:
  std::string PlaceOf(std::string_view goods) const;

  core::GameManager& game_;
};

}  // namespace heroes
