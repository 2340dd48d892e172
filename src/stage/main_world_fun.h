// main_world_fun.h
// The one door between the screens and the 3D world: a screen hands it a hero and a level, and hears
// how it went. It owns the world, which every fight uses anew.
//
//   fights.EnterGameLevel(fighter, "level1", stageData, {this, &Game::OnGameLevel});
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

  // `fighter`: {id, atk, def, life, …} in the units of the server, times in seconds.
  void EnterGameLevel(const base::Value& fighter, const std::string& level, base::Value stageData,
                      Result result);
  // Ends the stage a moment later, then calls back. It may be called at any time.
  void ExitGameLevel(base::Callback<> done = {});
  base::Ref<GameCopyBase> currentGame() const { return world.scene.currentGame().as<GameCopyBase>(); }
  base::Value GetFightResult() const;
  void GiveBackData(const base::Value& reward);  // the stage shows it, and quits
  void Relife();                                 // the hero stands up again
  void ForceQuitGame(const std::string& message);

  // {id: "uid_…", attack, life, …}, times in frames.
  static base::Value HeroRecord(const base::Value& fighter, const base::Value& stageData);

 private:
  void OnStage();

  core::GameManager& game_;
  Result result_;
  base::Scope listening_;
  base::Handle<> leaving_;
};

}  // namespace stage
