/*
 * Gives each tag that the world shows one FSMAcdRole and refreshes it from that tick's sight. all_
 * owns the roles, free_ holds those waiting for a tag, roles_ finds them by tag and order_ lists
 * them as the sights came. runFrameCtrlFun first drops who is gone, then rebuilds order_, marks
 * the steered and lets each valid sight into its role. Now and then it also sorts the roles into
 * lists of enemies by camp. Roles are renewed in place, so a pointer to one stays usable while the
 * group lives.
 */
#include "ai/role_group.h"

#include <algorithm>

#include "ai/role/acd_role.h"
#include "base/events/guarded.h"

namespace ai {

AcdRoleGroup::AcdRoleGroup(Situation& now, script::Script& interpreter)
    : scripts(interpreter), now_(now) {}

AcdRoleGroup::~AcdRoleGroup() = default;

// Counts the camps of now_, so the situation has to be reset before.
void AcdRoleGroup::reset() {
  for (const auto& [tag, role] : roles_) Forget(*role);
  roles_.clear();
  order_.clear();
  enemies_.assign(now_.camps.count(), {});
  characters_.clear();
  scripts.reset();
}

// Others may still look at the place where he stood. There stands a new role now: who gets it next
// finds nothing of him.
void AcdRoleGroup::Forget(FSMAcdRole& role) {
  role.nowDoAction.setDelayCtrlList({}, 0);  // the blow that he announced doesn't come
  // Read before the old role is destroyed; the higher number tells the new life from the old one
  // at the same address.
  const int next = role.lifeNumber + 1;
  std::destroy_at(&role);
  free_.push_back(std::construct_at(&role, *this, now_, next));
}

FSMAcdRole& AcdRoleGroup::RoleFor(const Sight& sight) {
  const auto known = roles_.find(sight.tag);
  if (known != roles_.end()) return *known->second;
  // A new role is made only when none is free, so all_ grows to the largest crowd at one time, not
  // to the sum of all who ever came.
  if (free_.empty()) {
    all_.push_back(std::make_unique<FSMAcdRole>(*this, now_));
    free_.push_back(all_.back().get());
  }
  FSMAcdRole& role = *free_.back();
  free_.pop_back();
  role.roleTag = sight.tag;
  roles_.emplace(sight.tag, &role);
  return role;
}

void AcdRoleGroup::runFrameCtrlFun(std::span<const Sight> sights,
                                   std::span<const std::string_view> steered) {
  for (FSMAcdRole* role : order_) role->underCtrl = false;
  // Who has left the world is nobody's enemy in this tick already.
  std::vector<FSMAcdRole*>& stay = order_;
  // Shares the storage of order_, which is rebuilt below anyway.
  stay.clear();
  for (const Sight& sight : sights) {
    const auto known = roles_.find(sight.tag);
    if (known != roles_.end()) stay.push_back(known->second);
  }
  // Fewer found than known means that somebody is missing. The comparison relies on no tag coming
  // twice in the sights.
  if (stay.size() < roles_.size()) {
    std::erase_if(roles_, [&](const auto& entry) {
      const bool gone = std::find(stay.begin(), stay.end(), entry.second) == stay.end();
      if (gone) Forget(*entry.second);
      return gone;
    });
  }
  stay.clear();
  for (const Sight& sight : sights) {
    // A newcomer without valid data gets no role yet; one already known keeps his role and his
    // place in the order.
    if (!sight.aiValid && !roles_.contains(sight.tag)) continue;
    FSMAcdRole& role = RoleFor(sight);
    order_.push_back(&role);
    if (sight.isMaster && master_ != sight.tag) master_ = sight.tag;
  }
  for (const std::string_view tag : steered) {
    if (FSMAcdRole* role = getArcadeRole(tag)) role->underCtrl = true;
  }
  std::size_t next = 0;
  for (const Sight& sight : sights) {
    // order_ is the sights minus those skipped above, so one index walks along both. With sights
    // A, B, C and B skipped, order_ is A, C: at B the index already points to C, the tags differ
    // and B is passed over.
    if (next == order_.size() || order_[next]->roleTag != sight.tag) continue;
    FSMAcdRole& role = *order_[next++];
    if (!sight.aiValid) continue;
    if (!base::Guarded("fight AI", [&] { role.resetRole(sight); })) role.underCtrl = false;
  }
  if (now_.isEvery(Situation::CHECK_CAMP_RATE)) FindEnemies();
}

void AcdRoleGroup::FindEnemies() {
  enemies_.resize(now_.camps.count());
  for (std::size_t camp = 0; camp < enemies_.size(); ++camp) {
    enemies_[camp].clear();
    for (FSMAcdRole* role : order_) {
      const bool isOther =
          role->campId != FightCamp::NEUTRALITY && role->campId != static_cast<int>(camp);
      // A camp of kNone equals no index, so such a role lands in every list, while NEUTRALITY
      // lands in none.
      if (isOther && role->caseAlive() && role->canBeAtked) {
        enemies_[camp].emplace_back(*role);
      }
    }
  }
}

FSMAcdRole* AcdRoleGroup::getArcadeRole(std::string_view tag) const {
  // master_ outlives the hero, but once his role is forgotten the tag is no longer in roles_ and
  // the answer is null.
  const auto found = roles_.find(tag == "master" ? std::string_view(master_) : tag);
  return found == roles_.end() ? nullptr : found->second;
}

FSMAcdRole* AcdRoleGroup::NamedBy(const RoleLDClass& role, std::string_view tag) const {
  // A fighter whose tag really is "enemy" goes before the locked one.
  if (FSMAcdRole* named = getArcadeRole(tag)) return named;
  return tag == "enemy" ? role.enemyLockOn : nullptr;
}

FSMAcdRole* AcdRoleGroup::getTeamMemberForRole(const RoleLDClass& role) const {
  const auto found = std::find_if(order_.begin(), order_.end(), [&](const FSMAcdRole* other) {
    return other != &role && other->teamId == role.teamId && other->caseAlive() &&
           other->canBeAtked;
  });
  return found == order_.end() ? nullptr : *found;
}

std::span<const RoleHandle> AcdRoleGroup::getEnemyGroupForCamp(int camp) const {
  // Also catches NEUTRALITY and kNone, which are negative. The span points into enemies_ and holds
  // only until the lists are next rebuilt.
  if (camp < 0 || camp >= static_cast<int>(enemies_.size())) return {};
  return enemies_[camp];
}

base::Ref<AcdCharGroup> AcdRoleGroup::CharactersOf(const base::Value& config) {
  // The entry goes in before the reading, so a failed one leaves a null group that later calls
  // find without trying again.
  const auto [place, isNew] = characters_.try_emplace(config.identity());
  Known& known = place->second;
  if (isNew) {
    known.config = config;
    base::Guarded("character of a fighter",
                  [&] { known.group = base::MakeRef<AcdCharGroup>(config); });
  }
  return known.group;
}

}  // namespace ai
