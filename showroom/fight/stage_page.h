// stage_page.h
// A page on which a stage runs, with its hero, his controls, its HUD, and opponents who think.
//
// WASD or the arrows run; I strikes, K jumps, U is the skill, O the assist, 7 the special mode.
// "n" begins anew, "h" shows the boxes that strike and can be hit.
#pragma once

#include "ai/game_world.h"
#include "effects/effect_manager.h"
#include "hud/hud.h"
#include "showroom/ui/game_page.h"
#include "stage/main_world_fun.h"

namespace showroom {

class StagePage : public GamePage {
 public:
  ~StagePage() override { fights_.world.Empty(); }
  // Until the fight has begun, where time stands still unless somebody moves it.
  void Load();

 protected:
  StagePage(platform::app::Application& app, std::string level);
  void Open() override;
  virtual void OnOrder(world::FightOrder&) {}    // what else the fight needs
  virtual void OnStage(stage::GameCopyBase&) {}  // it begins to load
  virtual void OnKey(int code);
  void Begin();  // the level anew

  stage::MainWorldFun fights_;
  effects::EffectManager effects_;
  ai::GameWorld mind_;
  std::string level_;

 private:
  void OnGameLevel(const std::string& result);
  void ShowBoxes();

  hud::Hud hud_;
  bool showsBoxes_ = false;
};

template <class T>
base::Ref<T> OpenStagePage(platform::app::Application& app) {
  const auto page = OpenGamePage<T>(app);
  page->Load();
  return page;
}

}  // namespace showroom
