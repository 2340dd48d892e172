#include "map/map_data.h"

#include "core/mvc/facade.h"
#include "map/proxy_map.h"

namespace map {

const Value& MapData::getNowIns(const Selection& stage) const {
  if (stage.group == kHandedIn) return mapCfg;
  if (stage.group == kActivity) return mapCfg["instance" + stage.instance];
  return mapCfg["group" + stage.group]["instance"]["instance" + stage.instance];
}

bool MapData::isLocked(common::StagePlace stage) const {
  return common::checkLock(mapCfg, player.progress.ticket(), stage);
}

int MapData::usedPlays(const Selection& activity) const {
  return common::UsedPlays(mapCfg, player.progress.data(), activity.place().instance, now());
}

common::SharedPlays MapData::sharedPlays() const {
  return common::CountSharedPlays(mapCfg, game.tables.pubinfo()["vip"], player.account.vip(),
                                  player.progress.data(), now());
}

std::uint32_t MapData::NameColour(int vipLevel) const {
  const int rank = vipLevel == 0 ? 0 : vipLevel <= 4 ? 1 : 2;
  return base::ColourOf(language()["vipNameColor"][rank]);
}

ProxyMap& MapData::server() const {
  return *game.facade.retrieveProxy(ProxyMap::kName.module, ProxyMap::kName.name).as<ProxyMap>();
}

}  // namespace map
