// role_group.h
// All fighters of a stage in the eyes of the AI, in the order in which the world registered them.
#pragma once

#include <map>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "ai/character/characters.h"
#include "ai/character/script_hooks.h"
#include "ai/role/enemy_list.h"
#include "ai/situation.h"

namespace ai {

class RoleLDClass;

class AcdRoleGroup {
 public:
  AcdRoleGroup(Situation& now, script::Script& interpreter);
  ~AcdRoleGroup();

  AcdScript scripts;

  void reset();
  // Looks at everybody; `steered` names those whom the AI is to steer in this tick.
  void runFrameCtrlFun(std::span<const Sight> sights, std::span<const std::string_view> steered);

  // By tag; "master" is the hero. Null when he is not there.
  FSMAcdRole* getArcadeRole(std::string_view tag) const;
  std::span<FSMAcdRole* const> getArcadeRoleGroup() const { return order_; }
  // As a character names somebody: a tag, or "enemy" for the own one.
  FSMAcdRole* NamedBy(const RoleLDClass& role, std::string_view tag) const;
  FSMAcdRole* getTeamMemberForRole(const RoleLDClass& role) const;
  std::span<const RoleHandle> getEnemyGroupForCamp(int camp) const;

  // Each description is read once a stage. Null when it cannot be read, which is reported once.
  base::Ref<AcdCharGroup> CharactersOf(const base::Value& config);

 private:
  struct Known {
    base::Value config;  // held, so that no other one gets its address
    base::Ref<AcdCharGroup> group;
  };
  void Forget(FSMAcdRole& role);
  FSMAcdRole& RoleFor(const Sight& sight);
  void FindEnemies();

  Situation& now_;
  std::map<std::string, FSMAcdRole*, std::less<>> roles_;
  std::vector<FSMAcdRole*> order_;
  std::vector<std::unique_ptr<FSMAcdRole>> all_;
  std::vector<FSMAcdRole*> free_;
  std::string master_;
  std::vector<std::vector<RoleHandle>> enemies_;  // of each camp
  std::map<const void*, Known> characters_;
};

}  // namespace ai
