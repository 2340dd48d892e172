// role_vo.h
// A hero as the hub shows him: what the table says of him, completed by the player's own hero.
#pragma once

#include <limits>
#include <string>

#include "core/player/heroes.h"

namespace hub {

struct RoleVo : base::Counted {
  enum State { kAsleep, kAwake };  // all others are not shown in the hub

  void parseBaseRole(const base::Value& entry);  // of "roleCon"
  void parseOpenRole(const core::Hero& hero);    // the player's

  // How far he is on his way to wake up: per cent, with one decimal. NaN without the player's hero.
  double GrowPer() const;

  int id = 0;
  std::string name;
  int state = kAsleep;
  bool isExist = false;         // the player has him
  int level = 0, maxLevel = 0;  // counted from 1
  std::string headPic, babyPic;
  double grow = std::numeric_limits<double>::quiet_NaN(), growMax = grow;
  int life = 0, atk = 0, def = 0;           // at his level
  int maxLife = 0, maxAtk = 0, maxDef = 0;  // at his highest
  std::string dress;                        // the clothing that he wears

 private:
  struct Growing {
    int base = 0, add = 0;  // at level 0, and for each level
    int At(int level) const { return base + add * level; }
  };
  Growing lifeOf_, atkOf_, defOf_;
};

}  // namespace hub
