/*
 * Looks up a stage's record in the table on hand and works out what holds for it now: lock, plays
 * used, next opening. Each answer is drawn afresh from `mapCfg`, the player and the clock; nothing
 * is kept between calls. `mapCfg` must therefore already hold the kind of stage that is asked for.
 */
#include "map/map_data.h"

#include <cmath>

#include "base/text/text.h"
#include "common/time/game_day.h"
#include "common/time/time_windows.h"
#include "core/mvc/facade.h"
#include "map/proxy_map.h"

namespace map {

// A stage handed in is `mapCfg` itself, so its number is ignored. Group "0" with instance "2" is
// read from group0, instance, instance2.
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

std::string MapData::WithOpening(const std::string& text, const Value& activity) const {
  // NaN stands for no coming opening, and the text then gets a vague word in place of a time.
  const double next = common::NextOpening(now(), activity["joinTime"]);
  const std::string when = std::isnan(next) ? "以后" : common::WhenText(now(), next);
  return base::ReplaceFirst(text, "@time@", when);
}

std::uint32_t MapData::NameColour(int vipLevel) const {
  const int rank = vipLevel == 0 ? 0 : vipLevel <= 4 ? 1 : 2;
  return base::ColourOf(language()["vipNameColor"][rank]);
}

ProxyMap& MapData::server() const {
  return *game.facade.retrieveProxy(ProxyMap::kName.module, ProxyMap::kName.name).as<ProxyMap>();
}

}  // namespace map
