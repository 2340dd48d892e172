// enemy_list.h
// Whom a fighter has before him: how many stand how near, and the one that he watches. He tires of
// the same one after a while and turns to another, if there is one.
#pragma once

#include <span>
#include <vector>

namespace ai {

class FSMAcdRole;

// Somebody who may have left the world meanwhile, and another one may have taken his place.
struct RoleHandle {
  FSMAcdRole* role = nullptr;
  int life = 0;  // the how manieth fighter the role stands for

  explicit RoleHandle(FSMAcdRole& role);
  FSMAcdRole* get() const;  // null when he is gone
  bool operator==(const RoleHandle&) const = default;
};

class REnemyList {
 public:
  void clear() { *this = {}; }
  // Each tick, with the enemies of the fighter's camp.
  void setRoleEnemy(const FSMAcdRole& owner, std::span<const RoleHandle> enemies);

  FSMAcdRole* chosen = nullptr;
  double chosenDis2 = -1;  // squared; -1 while he stands outside the guarded ground
  int enemyNearNum = 0, enemyMidNum = 0, enemyFarNum = 0;

 private:
  struct Entry {
    RoleHandle handle;
    bool active = false;
    bool caseInvade = false;
    double dis2 = 0;
    int lockTime = 0;     // ticks for which he has been the chosen one
    int outLockTime = 0;  // ticks for which he is still set back after that

    int Weight(double farthest2) const;
  };
  Entry& EntryOf(const RoleHandle& enemy, std::size_t hint);

  std::vector<Entry> enemyGroup_;
};

}  // namespace ai
