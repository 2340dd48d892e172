// fight_hud.h
// What is seen round a fight: the hero's head and bars, score, combo, times, buttons, and the numbers
// that rise from blows. Each part knows only how it looks; the stage tells it what to show.
#pragma once

#include "hud/boss/boss_life.h"
#include "hud/boss/boss_tips.h"
#include "hud/parts/auto_fight.h"
#include "hud/parts/combo.h"
#include "hud/parts/floating_digits.h"
#include "hud/parts/gauge.h"
#include "hud/parts/go_sign.h"
#include "hud/parts/left_count.h"
#include "hud/parts/power_points.h"
#include "hud/parts/timers.h"
#include "stage/game_copy_base.h"

namespace hud {

class FightHud : public base::Counted {
 public:
  // `picture`: of the hero, or none.
  FightHud(ui::SLUIMaker& maker, const stage::GameCopyBase& stage, const Ref<Texture>& picture,
           AutoFight::Options autoFight);
  ~FightHud() override;

  Ref<Container> plates;  // bars over the fighters, below all else
  Ref<Image> head;
  Ref<Bar> life;
  Ref<Gauge> wuShuang;
  Ref<DigitTxt> scoreTxt;
  Ref<Combo> combo;
  Ref<control::Button> pauseButton, cameraButton;
  Ref<StageTimer> timerShow;
  Ref<StartTimer> startTimer;
  Ref<GoSign> goSign;
  Ref<AutoFight> autoFight;  // none where nobody may hand over the hero
  FloatingDigits numbers;
  PowerPoints powerPoints;
  Ref<BossTips> bossTips;  // above all of it

  void SetScore(double score);
  void SetLeft(int left);  // of those who are to be caught
  // The buttons, which hear nothing while they are hidden.
  void SetShown(bool shown);
  // Beside the hero's bars; another boss takes the first one's place.
  void ShowBossLife(world::SceneObject& boss);
  void HideBossLife();
  void Tick(const stage::GameCopyBase& stage);

 private:
  void MakeButtons(const control::TouchGround& ground);

  const Ref<Container> contain_;
  ui::SLUIMaker& maker_;
  Ref<BossLife> bossLife_;
  Ref<LeftCount> left_;  // from the first number on
  const platform::app::Size size_;
  const bool canPause_;
};

}  // namespace hud
