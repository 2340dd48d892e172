#include "core/player/local_settings.h"

#include <limits>

namespace core {
namespace {

double DefaultOf(std::string_view key) {
  if (key == LocalSettings::GAME_CFG_CTL) return 1;
  if (key == LocalSettings::GAME_CFG_BTN || key == LocalSettings::GAME_CFG_MSG) return 0.75;
  return std::numeric_limits<double>::quiet_NaN();
}

}  // namespace

void LocalSettings::SaveGameCfg(std::string_view key, double value) {
  base::Value store = cookie_.baseCookie();
  if (!store["gameCfg"].isRecord()) store.Set("gameCfg", base::Value::Record());
  base::Value settings = store["gameCfg"];
  if (settings.Set(key, value)) cookie_.FlushCookie();
}

double LocalSettings::ReadGameCfg(std::string_view key) const {
  return cookie_.baseCookie()["gameCfg"][key].numberOr(DefaultOf(key));
}

void LocalSettings::SetNoClickLogin(int value) {
  if (cookie_.baseCookie().Set("noClickLogin", value)) cookie_.FlushCookie();
}

}  // namespace core
