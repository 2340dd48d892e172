#include "hud/hud.h"

#include "core/ground.h"
#include "hud/game_copy_fight_ui.h"

namespace hud {

Hud::Hud(ui::SLUIMaker& maker, stage::MainWorldFun& fights) {
  fights.world.scene.stages["GameCopyFightUI"] = [&maker, &fights](const auto& level,
                                                                   const Value& other) {
    return MakeRef<GameCopyFightUI>(maker, fights.desk, level, other);
  };
  maker.game.ground.device.life.AddFun({this, [&fights](base::Event& event) {
    const auto stage = fights.currentGame();
    if (stage && event.type == "Keyboard_Back") stage->BackKeyStop();
  }});
}

}  // namespace hud
