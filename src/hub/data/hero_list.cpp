#include "hub/data/hero_list.h"

namespace hub {
namespace {

constexpr std::string_view kRole = "role";  // all keys of heroes have it in them

std::string KeyOf(const Value& heroes, int id) {
  for (const auto& [key, hero] : heroes.entries()) {
    if (key.find(kRole) != key.npos && hero["id"].toInt() == id) return std::string(key);
  }
  return "";
}

}  // namespace

void HeroList::resetRolesHashMap() {
  rolesHashMap.clear();
  for (const auto& [key, entry] : data_.roledata().entries()) {
    if (key.find(kRole) == key.npos) continue;
    const auto role = base::MakeRef<RoleVo>();
    role->parseBaseRole(entry);
    rolesHashMap.put(key, role);
  }
  for (const Value& hero : data_.roles().items()) {
    const auto role = getCurRoleData(getKeyFromRoleCon(hero["id"].toInt()));
    if (role) role->parseOpenRole(hero);
  }
  roleNameArr_ = rolesHashMap.keyList;
  std::erase_if(roleNameArr_, [this](const std::string& key) {
    return getCurRoleData(key)->state > RoleVo::kAwake;
  });
  std::sort(roleNameArr_.begin(), roleNameArr_.end());
}

std::string HeroList::Beside(std::string_view key, int step) const {
  if (roleNameArr_.empty()) return "";
  const auto found = std::find(roleNameArr_.begin(), roleNameArr_.end(), key);
  const int at = found == roleNameArr_.end() ? 0 : static_cast<int>(found - roleNameArr_.begin());
  return roleNameArr_[(at + step + totalModel()) % totalModel()];
}

std::string HeroList::getKeyFromRoleCon(int id) const { return KeyOf(data_.roledata(), id); }
std::string HeroList::getKeyFrom1Data(int id) const { return KeyOf(data_.roles(), id); }

}  // namespace hub
