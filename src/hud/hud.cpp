/*
 * Connects the stages of this program to the fights: factories by name, the count-down, and the
 * back key. The factories run later, whenever a level asks for a stage by its name.
 */
#include "hud/hud.h"

#include "core/actions/back_key.h"
#include "core/ground.h"
#include "hud/game_copy_shoot.h"
#include "hud/parts/game_timer.h"

namespace hud {

Hud::Hud(ui::SLUIMaker& maker, stage::MainWorldFun& fights)
    : maker(maker),
      fights(fights),
      backMapEffect(MakeRef<BackMapEffect>(maker.game.ground, fights.world)) {
  const auto add = [this]<class T>(const char* name, T*) {
    this->fights.world.scene.stages[name] = [this](const auto& level,
                                                   const world::FightOrder& order) {
      return MakeRef<T>(*this, level, order);
    };
  };
  // The null pointer is never read; it only tells the lambda which class to make.
  add("GameCopyFightUI", (GameCopyFightUI*)nullptr);
  add("GameCopyShoot", (GameCopyShoot*)nullptr);
  fights.desk.countDown = [this] { return MakeRef<GameTimer>(this->maker, this->fights.world); };
  maker.game.backKey.Over({this, [this](base::Event& key) {
                             // Without a running stage the key is not stopped, so other listeners
                             // can still have it.
                             const auto stage = this->fights.currentGame();
                             if (!stage) return;
                             key.Stop();
                             stage->BackKeyStop();
                           }});
}

}  // namespace hud
