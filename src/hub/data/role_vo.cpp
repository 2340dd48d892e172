#include "hub/data/role_vo.h"

#include <cmath>

namespace hub {

using base::Value;

void RoleVo::parseBaseRole(const Value& entry) {
  state = kAsleep;
  isExist = false;
  id = entry["id"].toInt();
  name = entry["name"].textOr("");
  headPic = entry["headPic"].textOr("");
  babyPic = entry["babyPic"].textOr("");
  maxLevel = entry["maxLevel"].toInt() + 1;
  growMax = entry["growMax"].toNumber();
  lifeOf_ = {entry["life"].toInt(), entry["lifeAdd"].toInt()};
  atkOf_ = {entry["atk"].toInt(), entry["atkAdd"].toInt()};
  defOf_ = {entry["def"].toInt(), entry["defAdd"].toInt()};
  atk = atkOf_.base;
  def = defOf_.base;
  maxLife = lifeOf_.At(maxLevel);
  maxAtk = atkOf_.At(maxLevel);
  maxDef = defOf_.At(maxLevel);
}

void RoleVo::parseOpenRole(const core::Hero& hero) {
  isExist = true;
  state = hero.state;
  level = hero.level + 1;
  grow = hero.grown;
  dress = hero.worn.id;
  life = lifeOf_.At(level);
  atk = atkOf_.At(level);
  def = defOf_.At(level);
}

double RoleVo::GrowPer() const { return std::round(grow / growMax * 1000) / 10; }

}  // namespace hub
