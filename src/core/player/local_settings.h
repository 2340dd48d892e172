// local_settings.h
// Settings and marks that stay on this device.
#pragma once

#include <string_view>

#include "net/files/cookie.h"

namespace core {

class LocalSettings {
 public:
  static constexpr std::string_view GAME_CFG_CTL = "gameCtl";  // the stick: 0 stands, else floats
  static constexpr std::string_view GAME_CFG_BTN = "gameBtn";  // opacity of the fight's buttons
  static constexpr std::string_view GAME_CFG_MSG = "gameMsg";  // opacity of comments over a fight

  explicit LocalSettings(net::Cookie& cookie) : cookie_(cookie) {}

  void SaveGameCfg(std::string_view key, double value);
  double ReadGameCfg(std::string_view key) const;  // NaN for an unknown key

  // 1: the channel may sign the player in without a click.
  void SetNoClickLogin(int value);
  int GetNoClickLogin() const { return cookie_.baseCookie()["noClickLogin"].toInt(); }

 private:
  net::Cookie& cookie_;
};

}  // namespace core
