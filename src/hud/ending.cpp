// From the last blow to the result: the hero poses or all turns grey, the world stops, and once the
// server has answered the player sees how he did.
#include <cmath>

#include "camera/effects/camera_over_look.h"
#include "common/maths/math_ex.h"
#include "hud/game_copy_fight_ui.h"
#include "platform/draw3d/view/filter.h"

namespace hud {

void GameCopyFightUI::OnGameOver(const Value& record) {
  GameCopyBase::OnGameOver(record);
  if (hud_ && hud_->autoFight) hud_->autoFight->Switch(false);
  if (revive_) revive_->HideUI();
  double wait = 1;
  if (hero()) {
    if (hero()->input()) hero()->input()->Stop();  // what he pressed last comes to nothing
    win ? Pose() : TurnGrey();
    hero()->Stop(!win);
    constexpr int kPose = 40;  // ticks
    if (isOverHuan_ || hero()->HasAction("win")) wait = kPose;
    if (isOverHuan_) SwingRound();
  }
  world.delay.DelayCall(wait, [self = base::Weak<GameCopyFightUI>(this)] {
    if (const auto stage = self.Lock()) stage->EndMove();
  });
}

// He turns to the player.
void GameCopyFightUI::Pose() {
  const auto camera = world.scene.camera();
  const world::Vector from = camera ? camera->position() : hero()->place();
  double angle = common::WayAngle(from.x - hero()->x(), from.z - hero()->z());
  hero()->EndFall();  // beaten or not, he has won
  hero()->Drop();
  const bool celebrates = hero()->HasAction("win");
  if (celebrates) {
    constexpr double kAside = 70;
    hero()->angleMode = world::DisplayObject::ANGLE_MODE_3D;
    angle = std::fmod(angle + 360 - kAside, 360);
  }
  hero()->PlayAction(celebrates ? "win" : "readySide", {.angle = angle, .force = true, .times = 0});
}

// Until the HUD goes.
void GameCopyFightUI::TurnGrey() {
  world.view->filters = {MakeRef<platform::draw3d::HueSaturationFilter>(0.0f)};
}

// The camera comes down to him, and past him on one side.
void GameCopyFightUI::SwingRound() {
  const auto camera = world.scene.camera().as<camera::Camera>();
  if (!camera) return;
  constexpr double kEyes = 110, kNearer = 0.45;
  const double beside = 140 - camera->lookAtOffsetX;  // the camera adds it
  constexpr int kTicks = 41;
  const world::Vector from = camera->position();
  world::Vector look = camera->lookAt();
  look.x -= camera->lookAtOffsetX;
  MakeRef<camera::CameraOverLook>(
      *camera, look, world::Vector{hero()->x() + beside, kEyes, hero()->z()}, from,
      world::Vector{hero()->x() + 230, from.y - (from.y - kEyes) * kNearer,
                    from.z + (look.z - from.z) * kNearer},
      kTicks)
      ->Play();
}

void GameCopyFightUI::EndMove() {
  moveOver_ = true;
  HideUI();
  world.scene.Pause();
  TryShowResult();
}

void GameCopyFightUI::GiveBackData(const Value& reward) {
  if (!reward.isRecord()) return Quit();
  fightOverData_ = reward;
  TryShowResult();
}

// With whichever comes last, the reward or the end of the pose.
void GameCopyFightUI::TryShowResult() {
  if (!moveOver_ || !fightOverData_.isRecord() || gameOverSp_) return;
  gameOverSp_ = MakeRef<FightResult>(maker_, fightOverData_, order.brief.ending,
                                     base::Callback<>{this, [this] { Quit(); }});
}

Value GameCopyFightUI::GetFightResult() {
  Value result = GameCopyBase::GetFightResult();
  result.Set("timeOut", overType == kTimeOut ? 1 : 0);
  result.Set("pauseQuit", overType == kPauseQuit ? 1 : 0);
  const bool isDead = hero() && hero()->life() <= 0;
  result.Set("dieTime", (revive_ ? revive_->Time() : 0) + (isDead ? 1 : 0));
  return result;
}

}  // namespace hud
