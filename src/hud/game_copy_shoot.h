// game_copy_shoot.h
// A stage on which the camera runs ahead by itself and the hero fires: nothing counts blows there, and
// its camera stands still at the end.
#pragma once

#include "hud/game_copy_fight_ui.h"

namespace hud {

class GameCopyShoot : public GameCopyFightUI {
 public:
  GameCopyShoot(Hud& hud, const Ref<world::Config>& level, const world::FightOrder& order);

 private:
  void TellCamera(std::string_view method, std::initializer_list<Value> arguments = {}) const;
  void ChangeShell(const std::string& key) const;
};

}  // namespace hud
