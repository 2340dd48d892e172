// game_copy_fight_ui.h
// The stage of a fight as the player has it: a level with its HUD, which he can pause, lose and win,
// and which shows him the result before it ends.
//
//   game_copy_fight_ui.cpp  loading, and what the HUD follows
//   falling.cpp             the hero's death, and how he stands up again
//   interruptions.cpp       pause, and leaving the fight
//   ending.cpp              from the last blow to the result
#pragma once

#include "hud/overlays/game_pause.h"
#include "hud/overlays/picture_fly.h"
#include "hud/overlays/revive.h"
#include "hud/parts/fight_hud.h"
#include "hud/result/fight_result.h"
#include "hud/tutorial/lessons.h"

namespace hud {

class Hud;

class GameCopyFightUI : public stage::GameCopyBase {
 public:
  GameCopyFightUI(Hud& hud, const Ref<world::Config>& level, const world::FightOrder& order);

  void ShowUI() override;
  void HideUI() override;
  void Release() override;
  Value GetFightResult() override;
  void GiveBackData(const Value& reward) override;
  void BackKeyStop() override;

 protected:
  bool isShowLife_ = true, isShowComboHit_ = true;
  bool isOverHuan_;  // the camera swings round the hero at the end

  bool InitUI() override;
  void OnHeroReady() override;
  void PictureFly(std::function<void()> done) override;
  void InitFinish() override;
  void OnEnterFrame() override;
  void OnHited(world::SceneObject& object, const world::Blow& blow) override;
  void OnGameOver(const Value& record) override;
  void ReleaseUI() override;

 private:
  void AddActions();
  // What every stage does, and then more.
  template <class Kind, class Call>
  void Extend(Call more);
  void BuildHud(const Ref<Texture>& head);
  void TakeControls();
  void ShowLessons();
  void FollowHero();
  void CountLeft();
  void OnLife();
  void ShowLife(world::SceneObject& fighter);
  platform::draw2d::Point Over(const world::SceneObject& object) const;
  // What a button is for: a line at the lower edge, and rings round the button as long.
  void ShowTask(std::string_view line, const std::string& button);
  void HideTask();
  void RingButton(const std::string& id);
  void ClickCamera();

  // falling.cpp
  void OnFallen(base::Event& event);
  void OnRevive(Revive::Answer answer);

  // interruptions.cpp
  void WatchOver();
  void Halt();
  bool canPause() const;
  void PressPause();
  void OnAway();
  void OpenPause();
  void OnPause(GamePause::Answer answer);
  void AskToLeave();
  void Leave();
  void GoOn();
  bool TakeFirstPress();  // a newcomer's first one does nothing: true once

  // ending.cpp
  void Pose();
  void TurnGrey();
  void SwingRound();
  void EndMove();
  void TryShowResult();

  Hud& house_;
  ui::SLUIMaker& maker_;
  Ref<FightHud> hud_;
  Ref<Lessons> lessons_;  // for who has not been here before
  base::Scope following_;  // the hero, until he is dead for good
  Ref<hud::PictureFly> pictureFly_;
  base::Weak<Node> rings_, line_;
  std::vector<writing::Actions> cameraButActionArr_;
  int cameraButClick_ = 0;

  Ref<Revive> revive_;
  bool isLost_ = false;  // he does not stand up again

  Ref<GamePause> gamePause_;
  bool isPaused_ = false;  // until the player goes on or has left
  bool isCovered_ = false;  // paused by what lies over it
  base::Scope watching_;

  Value fightOverData_;  // the reward
  bool moveOver_ = false;
  Ref<FightResult> gameOverSp_;
};

}  // namespace hud
