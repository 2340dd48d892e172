// hero_list.h
// The heroes of the table "roleCon", completed by those of the player, and the order in which the
// hub shows them.
#pragma once

#include "hub/data/hash_map.h"
#include "hub/data/house_data.h"
#include "hub/data/role_vo.h"

namespace hub {

class HeroList {
 public:
  explicit HeroList(const HouseData& data) : data_(data) {}

  // Reads tables and record anew.
  void resetRolesHashMap();

  // By the keys of the table. None when it has no such hero.
  base::Ref<RoleVo> getCurRoleData(std::string_view key) const { return rolesHashMap.get(key); }
  // Those that can be shown, by their keys as texts: "role10" stands before "role2".
  const std::vector<std::string>& roleNameArr() const { return roleNameArr_; }
  int totalModel() const { return static_cast<int>(roleNameArr_.size()); }
  // So many places on from a hero, round and round; "" when there is none at all.
  std::string Beside(std::string_view key, int step) const;

  // A hero has one key in the table and one in the player's record; "" when he is not there.
  std::string getKeyFromRoleCon(int id) const;
  std::string getKeyFrom1Data(int id) const;

  HashMap<base::Ref<RoleVo>> rolesHashMap;

 private:
  const HouseData& data_;
  std::vector<std::string> roleNameArr_;
};

}  // namespace hub
