// The charge of the skill. It fills by one unit in a frame. While the player holds its button, or
// its key, the hero stands and gathers, which is faster, until he is hit.
#include <cmath>

#include "control/brawler/game_user_input_device_fight_2d.h"
#include "world/objects/master.h"
#include "world/world.h"

namespace control {

using base::MakeRef;
using world::ButtonEvent;

void GameUserInputDeviceFight2D::InitCharge() {
  countDown_ = desk_.countDown ? desk_.countDown() : MakeRef<CountDown>();
  ring_ = MakeRef<ChargeRing>(desk_.picture("quan_blue"));
  overlay().Add(countDown_);
  overlay().Add(ring_);
  Button& skill = *GetButtonByName("attackK0");
  const auto hideTip = Heard([this] { TryAutoHideButtonTip("attackK0", buttonTipType_); });
  skill.Listen(ButtonEvent::NEED_BUFFER, hideTip);
  skill.Listen(ButtonEvent::FULL_BUFFER, hideTip);
}

// Every fight begins with the skill ready.
void GameUserInputDeviceFight2D::FillCharge() {
  SceneObject& hero = *target();
  Button& skill = *GetButtonByName("attackK0");
  skill.SetBufferMax(hero.skillBufferTime * hero.world.constants.frameRateScale);
  skill.SetBufferNow(skill.bufferMax());
  hero.skillBufferMax = hero.skillBufferNow = skill.bufferMax();
}

void GameUserInputDeviceFight2D::UpdateSkill() {
  Button* skill = GetButtonByName("attackK0");
  if (!skill || skillBufferStop_) return;
  UpdateGathering(*skill);
  if (!target()) return;  // whoever heard of it has sent him away
  if (!skill->IsReady()) {
    skill->SetBufferNow(skill->bufferNow() + (gathers_ ? target()->skillBufferSpeed : 1));
    target()->skillBufferNow = skill->bufferNow();
  }
  ShowCharge(*skill);
}

void GameUserInputDeviceFight2D::UpdateGathering(const Button& skill) {
  const auto* hero = dynamic_cast<const world::Master*>(target());
  const bool isByKey = IsButtonDown("attackK0") && !(hero && hero->autoFight());
  const bool isHeld = skill.mouseDown() || isByKey;
  if (!isHeld) canGather_ = true;
  if (!isHeld || !canGather_ || skill.IsReady()) {
    heldSince_.reset();
    if (gathers_) EndGathering();
    return;
  }
  const world::World& world = target()->world;
  const int now = world.scene.currentFrame;
  if (!heldSince_) heldSince_ = now;
  if (gathers_ || now - *heldSince_ < world.fight.fightConfig()["skillBufferStartTime"].toInt()) {
    return;
  }
  heldSince_ = now;  // when he can't, he tries again after as long
  if (IsAcceptInput() && target()->isSkillBreakOff()) BeginGathering();
}

void GameUserInputDeviceFight2D::BeginGathering() {
  SceneObject& hero = *target();
  gathers_ = true;
  Caption("YUANZHU_TIP2");
  if (hero.action() == "gather") return;
  hero.Stop();
  hero.PlayAction("gather");
  static const base::Value kFire = base::Value::Record(
      {{"id", "particle"}, {"className", "juqiFireX"}, {"angle", "same"}, {"y", 60}});
  fire_ = hero.world.effects().Start(
      {.record = kFire, .place = hero.place(), .angle = hero.actionAngle(), .life = 100'000});
}

void GameUserInputDeviceFight2D::EndGathering() {
  gathers_ = false;
  if (fire_) fire_->Release();
  fire_ = {};
  if (target() && target()->action() == "gather") target()->PlayAction("readySide");
  // Nobody may lead him from now on, and the seconds would hang in the air.
  const Button* skill = GetButtonByName("attackK0");
  if (skill && target()) ShowCharge(*skill);
}

// The seconds that are left: over the button, or over his head while he gathers.
void GameUserInputDeviceFight2D::ShowCharge(const Button& skill) {
  if (skill.IsReady() || !skill.visible()) {
    countDown_->Hide();
    ring_->Hide();
    return;
  }
  const world::World& world = target()->world;
  const double left = (skill.bufferMax() - skill.bufferNow()) / world.constants.frameTime;
  const Point button = InOverlay(skill);
  Point at = button;
  if (gathers_) {
    constexpr double kAbove = 40;
    const auto body = target()->bound();
    const double top = body ? body->center.y + body->size.y / 2 : 0;
    at = overlay().ToLocal(world.OnSurface(target()->place() + world::Vector{0, top + kAbove, 0}));
  }
  countDown_->SetPosition(at.x, at.y);
  countDown_->SetScale(gathers_ ? 1 : 0.5);
  countDown_->Show(static_cast<int>(std::ceil(left)), gathers_);
  ring_->SetPosition(button.x, button.y);
  gathers_ ? ring_->Show() : ring_->Hide();
}

}  // namespace control
