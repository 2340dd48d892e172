#include "hub/data/hero_list.h"

#include <algorithm>

#include "core/player/player.h"

namespace hub {

base::Ref<RoleVo> HeroList::getCurRoleData(std::string_view key) const {
  const base::Value& entry = game_.tables.hero(key);
  if (!entry.isRecord()) return nullptr;
  const auto role = base::MakeRef<RoleVo>();
  role->parseBaseRole(entry);
  if (const core::Hero hero = game_.player.heroes.OfType(key)) role->parseOpenRole(hero);
  return role;
}

std::vector<std::string> HeroList::roleNameArr() const {
  constexpr std::string_view kRole = "role";  // all keys of heroes have it in them
  std::vector<std::string> names;
  for (const auto& [key, entry] : game_.tables["roleCon"].entries()) {
    if (key.find(kRole) == key.npos || !entry.isRecord()) continue;
    if (game_.player.heroes.OfType(key).state <= RoleVo::kAwake) names.emplace_back(key);
  }
  std::ranges::sort(names);
  return names;
}

std::string HeroList::Beside(std::string_view key, int step) const {
  const std::vector<std::string> names = roleNameArr();
  if (names.empty()) return "";
  const int count = static_cast<int>(names.size());
  const auto found = std::ranges::find(names, key);
  const int at = found == names.end() ? 0 : static_cast<int>(found - names.begin());
  return names[std::size_t((at + step + count) % count)];
}

}  // namespace hub
