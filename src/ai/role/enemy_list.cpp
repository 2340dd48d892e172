#include "ai/role/enemy_list.h"

#include <algorithm>

#include "ai/role/acd_role.h"

namespace ai {
namespace {

constexpr int kLockMaxDelay = 250, kOutLockMaxDelay = 150;  // ticks

}  // namespace

RoleHandle::RoleHandle(FSMAcdRole& role) : role(&role), life(role.lifeNumber) {}

FSMAcdRole* RoleHandle::get() const { return role && role->lifeNumber == life ? role : nullptr; }

REnemyList::Entry& REnemyList::EntryOf(const RoleHandle& enemy, std::size_t hint) {
  // Both lists mostly stand in the same order.
  if (hint < enemyGroup_.size() && enemyGroup_[hint].handle == enemy) return enemyGroup_[hint];
  const auto known = std::find_if(enemyGroup_.begin(), enemyGroup_.end(),
                                  [&](const Entry& entry) { return entry.handle == enemy; });
  if (known != enemyGroup_.end()) return *known;
  return enemyGroup_.emplace_back(Entry{enemy});
}

int REnemyList::Entry::Weight(double farthest2) const {
  const double setBack = (1 - double(outLockTime) / kOutLockMaxDelay) * 100;
  const double nearness = 100 - 100 * dis2 / farthest2;
  return static_cast<int>(setBack) + static_cast<int>(nearness);
}

void REnemyList::setRoleEnemy(const FSMAcdRole& owner, std::span<const RoleHandle> enemies) {
  for (Entry& entry : enemyGroup_) entry.active = false;
  enemyNearNum = enemyMidNum = enemyFarNum = 0;
  chosen = nullptr;
  double farthest2 = 0;
  bool hasActive = false;
  for (std::size_t i = 0; i < enemies.size(); ++i) {
    Entry& entry = EntryOf(enemies[i], i);
    const FSMAcdRole* role = enemies[i].get();
    entry.active = role && role->caseAlive();
    if (!entry.active) continue;
    hasActive = true;
    entry.caseInvade = owner.caseRoleInvadeDomain(*role);
    entry.dis2 = owner.getDistance2FromRole(role);
    enemyNearNum += entry.dis2 < FSMAcdRole::FIGHT_DIS_CIR_SMALL2;
    enemyMidNum += entry.dis2 < FSMAcdRole::FIGHT_DIS_CIR_MID2;
    enemyFarNum += entry.dis2 < FSMAcdRole::FIGHT_DIS_CIR_BIG2;
    farthest2 = std::max(farthest2, entry.dis2);
  }
  if (!hasActive) return;
  std::erase_if(enemyGroup_, [](const Entry& entry) { return !entry.active; });

  Entry* best = nullptr;
  int weight = 0;
  for (Entry& entry : enemyGroup_) {
    if (entry.outLockTime > 0) --entry.outLockTime;
    const int own = entry.Weight(farthest2 > 0 ? farthest2 : 1);
    if (best && own <= weight) continue;
    best = &entry;
    weight = own;
  }
  chosen = best->handle.role;
  chosenDis2 = best->caseInvade ? best->dis2 : -1;
  if (++best->lockTime <= kLockMaxDelay) return;
  best->lockTime = 0;
  best->outLockTime = kOutLockMaxDelay;
}

}  // namespace ai
