// hero_list.h
// The heroes of the table "roleCon", completed by those of the player, and the order in which the
// hub shows them. Each question reads both anew.
#pragma once

#include "core/game_manager.h"
#include "hub/data/role_vo.h"

namespace hub {

class HeroList {
 public:
  explicit HeroList(core::GameManager& game) : game_(game) {}

  // By his key in the table. None when it has no such hero.
  base::Ref<RoleVo> getCurRoleData(std::string_view key) const;
  // Those that can be shown, by their keys as texts: "role10" stands before "role2".
  std::vector<std::string> roleNameArr() const;
  int totalModel() const { return static_cast<int>(roleNameArr().size()); }
  // So many places on from a hero, round and round; "" when there is none at all.
  std::string Beside(std::string_view key, int step) const;

 private:
  core::GameManager& game_;
};

}  // namespace hub
