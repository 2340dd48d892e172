// main_world_fun.h
// The one door between the screens and the 3D world: a screen hands it the order of a fight, and
// hears how it went. It owns the world, which every fight uses anew.
//
//   fights.EnterGameLevel(order, {this, &Game::OnGameLevel});
//   …
//   fights.ExitGameLevel();
#pragma once

#include <string>

#include "stage/game_copy_base.h"
#include "stage/stage_desk.h"

namespace ui {
class SLUIMaker;
}

namespace stage {

class MainWorldFun : public base::Counted {
 public:
  // What the caller hears.
  static constexpr char ENTER[] = "enter", QUIT[] = "quit", WIN[] = "wid", FALED[] = "faled",
                        FORCEQUIT[] = "forcequit", VERSIONLOW[] = "versionlow",
                        VERSIONUP[] = "versionup", UNREADABLE[] = "unreadable";
  using Result = base::Callback<const std::string&>;

  MainWorldFun(core::GameManager& game, ui::SLUIMaker& maker);

  world::World world;
  StageDesk desk;

  void EnterGameLevel(const world::FightOrder& order, Result result);
  // Ends the stage a moment later, then calls back. It may be called at any time.
  void ExitGameLevel(base::Callback<> done = {});
  base::Ref<GameCopyBase> currentGame() const {
    return world.scene.currentGame().as<GameCopyBase>();
  }
  base::Value GetFightResult() const;
  void GiveBackData(const base::Value& reward);  // the stage shows it, and quits
  void Relife();                                 // the hero stands up again
  void FillScreen();                             // with the 3D view, for a fight or a film
  void ForceQuitGame(const std::string& message);

 private:
  void OnStage();

  core::GameManager& game_;
  Result result_;
  base::Scope listening_;
  base::Handle<> leaving_;
};

}  // namespace stage
