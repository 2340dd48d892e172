// What is more than a blow: the charged skill, the assist and the special mode. Each shows when it is
// ready and what it costs, and one that was pressed too early comes with the next action.
#include <cmath>

#include "control/game_user_input_device_fight_2d.h"
#include "device/system/equipment.h"
#include "platform/draw2d/text/text_field.h"
#include "world/world.h"

namespace control {

using base::MakeRef;
using base::Ref;
using namespace platform::draw2d;
using world::ButtonEvent;
using world::WorldEvent;

bool GameUserInputDeviceFight2D::isFirstVisit() const {
  const base::Value& everIn = desk_.other["everIn"];
  return !everIn.isNothing() && everIn.toInt() == 0 &&
         desk_.other["gameId"].text() == "gamelevel1-1";
}

void GameUserInputDeviceFight2D::InitSkills() {
  yuanZhuMax_ = desk_.other["yuanZhuMax"].intOr(yuanZhuMax_);
  yuanZhuProp_ = desk_.other["yuanZhuProp"].intOr(yuanZhuProp_);
  yuanZhuMoney_ = desk_.other["yuanZhuMoney"].intOr(yuanZhuMoney_);
  Button& special = *GetButtonByName("wushuang");
  special.SetAlpha(inputAlpha_ * 0.5);
  wushuangGlow_ = MakeRef<Image>(desk_.picture("wushuangback"));
  wushuangGlow_->SetScale(special.scaleX());
  wushuangGlow_->SetPosition(special.x(), special.y());
  wushuangGlow_->SetAlpha(0);
  wushuangGlow_->touchable = false;
  buttonContain_->Add(wushuangGlow_);

  Button& skill = *GetButtonByName("attackK0");
  countdown_ = MakeRef<TextField>(90, 50, "", "", 34, 0xFFF7E0, true);
  countdown_->SetEffects({Glow{.colour = 0x3C2300, .blurX = 4, .blurY = 4, .strength = 10}});
  countdown_->touchable = false;
  countdown_->SetVisible(false);
  countdown_->SetPosition(skill.x() + (skill.width() - 90) / 2, skill.y() + (skill.height() - 50) / 2);
  buttonContain_->Add(countdown_);

  skill.Listen(ButtonEvent::NEED_BUFFER, Heard([this] {
                 if (boostCall_ != 0 || !target()) return;
                 world::World& world = target()->world;
                 const base::Weak<GameUserInputDeviceFight2D> self(this);
                 boostCall_ = world.delay.DelayCall(
                     world.fight.fightConfig()["skillBufferStartTime"].toNumber(), [self] {
                       if (const auto device = self.Lock()) device->BeginBoost();
                     });
                 TryAutoHideButtonTip("attackK0", buttonTipType_);
               }));
  skill.Listen(ButtonEvent::FULL_BUFFER, Heard([this] { EndBoost(); }));
  skill.Listen(ButtonEvent::MOUSE_UP, Heard([this] {
                 canBoost_ = true;  // the next press may gather again
                 if (!skillBufferStop_) EndBoost();
               }));
}

void GameUserInputDeviceFight2D::SetTarget(SceneObject* target) {
  for (auto& listening : heroEvents_) listening.Cancel();
  taken_.Cancel();
  skillDelayCheck_.Clear();
  if (this->target() && !target) EndBoost();
  GameUserInputDevice::SetTarget(target);
  if (!target || buttons_.empty()) return;
  const world::World& world = target->world;
  skillWaitFrame_ = world.fight.fightConfig()["skillWaitFrame"].numberOr(skillWaitFrame_);
  Button& skill = *GetButtonByName("attackK0");
  skill.SetBufferMax(target->skillBufferTime * world.constants.frameRateScale);
  skill.SetBufferNow(skill.bufferMax());
  target->skillBufferMax = target->skillBufferNow = skill.bufferMax();
  Button& special = *GetButtonByName("wushuang");
  special.SetBufferMax(world.fight.fightConfig()["wushuangMax"].toNumber());
  special.SetBufferNow(0);
  heroEvents_[0] = target->Listen(WorldEvent::WUSHUANG_POWER, Heard([this] { OnWushuangPower(); }));
  heroEvents_[1] = target->Listen(WorldEvent::HITED, Heard([this] {
                                    if (!boosted_) return;  // a blow breaks the gathering
                                    Button& held = *GetButtonByName("attackK0");
                                    held.Stop();
                                    held.Start();
                                  }));
}

void GameUserInputDeviceFight2D::Release() {
  glow_.Cancel();
  skillDelayCheck_.Clear();
  GameUserInputDevice::Release();
}

// ---- The charge

void GameUserInputDeviceFight2D::UpdateSkill() {
  Button* skill = GetButtonByName("attackK0");
  if (!skill || skillBufferStop_) return;
  if (!skill->IsReady()) {
    skill->SetBufferNow(skill->bufferNow() + skillBufferSpeed_);
    if (target()) target()->skillBufferNow = skill->bufferNow();
  }
  ShowCharge();
}

// The seconds that are left, over the button.
void GameUserInputDeviceFight2D::ShowCharge() {
  const Button* skill = GetButtonByName("attackK0");
  if (!skill || !target()) return;
  countdown_->SetVisible(!skill->IsReady() && skill->visible());
  if (skill->IsReady()) return;
  const double left = (skill->bufferMax() - skill->bufferNow()) / skillBufferSpeed_;
  const int seconds = static_cast<int>(std::ceil(left / target()->world.constants.frameTime));
  const std::string text = std::to_string(std::max(seconds, 1));
  if (countdown_->text() != text) countdown_->SetText(text);
}

void GameUserInputDeviceFight2D::BeginBoost() {
  SceneObject* hero = target();
  if (!hero || skillBufferStop_ || !canBoost_) return;
  if (!IsAcceptInput() || !hero->isSkillBreakOff()) {
    boostCall_ = 0;  // the button is still held, and asks again
    return;
  }
  boosted_ = true;
  skillBufferSpeed_ = hero->skillBufferSpeed > 0 ? hero->skillBufferSpeed : 1;
  Caption("YUANZHU_TIP2");
  if (hero->action() == "gather") return;
  hero->Stop();
  hero->PlayAction("gather");
  static const base::Value kFire = base::Value::Record(
      {{"id", "particle"}, {"className", "juqiFireX"}, {"angle", "same"}, {"y", 60}});
  gathering_ = hero->world.effects().Start(
      {.record = kFire, .place = hero->place(), .angle = hero->actionAngle(), .life = 100'000});
}

void GameUserInputDeviceFight2D::EndBoost() {
  if (target()) target()->world.delay.DeleteDelayAction(boostCall_);
  boostCall_ = 0;
  boosted_ = false;
  skillBufferSpeed_ = 1;
  if (gathering_) gathering_->Release();
  gathering_ = {};
  if (target() && target()->action() == "gather") target()->PlayAction("readySide");
}

// ---- Skill and assist

void GameUserInputDeviceFight2D::AskSkill() {
  const Button& skill = *GetButtonByName("attackK0");
  if (!skill.IsReady() || !Request(false, "K1", true)) return;
  if (!isFirstVisit()) Caption("ATTACKK0_TIP");
  if (isFirstVisit() && !std::exchange(toldSkill_, true)) Caption("ATTACKK0_TIP1");
}

void GameUserInputDeviceFight2D::AskAssist() {
  if (target()->yuanZhuTimes() >= yuanZhuMax_) {
    Caption("YUANZHU_TIP");
    return;
  }
  Request(false, "K0", true);
}

// One that he cannot play now is tried again when his next action begins.
bool GameUserInputDeviceFight2D::Request(bool force, const std::string& skill, bool byHand) {
  SceneObject* hero = target();
  if (!hero) return false;
  const bool isTaken =
      hero->wushuang() == 0 && (force || IsAcceptInput()) && Attack(force, skill);
  if (isTaken) {
    skill == "K1" ? OnSkillTaken() : OnAssistTaken();
    return true;
  }
  const bool isSkill = skill == "K1";
  if (isSkill) {
    Button& button = *GetButtonByName("attackK0");
    // A finger empties the charge after this call.
    const base::Weak<Button> charge(&button);
    hero->world.delay.DelayCall(0, [charge] {
      if (const auto full = charge.Lock()) full->SetBufferNow(full->bufferMax());
    });
    button.SetBufferNow(button.bufferMax());
    if (force) return false;
  }
  skillDelayCheck_.Reset(*hero, skillWaitFrame_, byHand,
                         [this, isSkill, skill] { Request(isSkill, skill, false); });
  return false;
}

bool GameUserInputDeviceFight2D::Attack(bool force, const std::string& action) {
  SceneObject* hero = target();
  if (!hero || !hero->HasAction(action)) return false;
  if (!force && (!hero->isSkillBreakOff() || (action != "K1" && !hero->isBreakOff()))) return false;
  hero->Drop();
  clickTimes_ = 0;
  if (!hero->PlayAction(action, {.force = force, .times = 0})) return false;
  if (action == "K0") hero->AddYuanZhuTimes(1);
  if (action == "K1") hero->AddSkillTimes(1);
  if (!hero->playerControlMove()) hero->Stop(false);
  return true;
}

// The charge begins anew when the skill is over.
void GameUserInputDeviceFight2D::OnSkillTaken() {
  SceneObject& hero = *target();
  TryAutoHideButtonTip("attackK0", buttonTipType_);
  Button& skill = *GetButtonByName("attackK0");
  skill.SetBufferNow(0);
  hero.skillBufferNow = 0;
  skillBufferStop_ = true;
  canBoost_ = false;
  taken_.Cancel();
  taken_ = hero.Listen(WorldEvent::CHANGE_ACTION, Heard([this] {
                         taken_.Cancel();
                         skillBufferStop_ = false;
                         const Button& held = *GetButtonByName("attackK0");
                         if (!held.mouseDown()) canBoost_ = true;
                         boostCall_ = 0;
                         if (!std::exchange(guideSkill_, false)) return;
                         Dispatch(WorldEvent::GUIDE_PLAY_SKILL_OVER);
                       }));
}

void GameUserInputDeviceFight2D::OnAssistTaken() {
  const int times = target()->yuanZhuTimes(), free = target()->yuanZhuFree;
  skillDelayCheck_.Clear();
  if (desk_.GivePhpAsk) desk_.GivePhpAsk(1);
  if (isFirstVisit() && !std::exchange(toldAssist_, true)) {
    Caption("ATTACKK0_TIP2");
  } else if (times <= free) {
    Caption("ATTACKK0_TIP3");
  } else {
    Caption(times <= free + yuanZhuProp_ ? "ATTACKK0_TIP4" : "ATTACKK0_TIP5");
  }
  if (times >= yuanZhuMax_) GetButtonByName("help")->SetAlpha(0.3);
}

// ---- The special mode

void GameUserInputDeviceFight2D::OnWushuangPower() {
  Button& special = *GetButtonByName("wushuang");
  const bool isReady = target()->GetWuShuangScale() >= 1;
  if (isReady == (special.bufferNow() >= special.bufferMax())) return;
  special.SetBufferNow(isReady ? special.bufferMax() : 0);
  if (!isReady) return;
  if (tipWhenReady_) std::exchange(tipWhenReady_, nullptr)();
  if (!special.visible()) return;
  special.SetAlpha(inputAlpha_);
  glowFrame_ = 0;
  glow_.Cancel();
  glow_ = target()->world.scene.Listen(WorldEvent::ENTER_FRAME, Heard([this] { GlowWuShuang(); }));
}

void GameUserInputDeviceFight2D::GlowWuShuang() {
  constexpr int kHalf = 20;
  constexpr double kStep = 0.04;
  const int frame = glowFrame_++ % (2 * kHalf);
  wushuangGlow_->SetAlpha(kStep * (frame < kHalf ? frame : 2 * kHalf - frame));
}

void GameUserInputDeviceFight2D::ClickWuShuang() {
  SceneObject& hero = *target();
  if (hero.GetWuShuangScale() < 1 || hero.wushuang() != 0) return;
  glow_.Cancel();
  wushuangGlow_->SetAlpha(0);
  hero.SetWushuang(1);
  hero.AddWuShuangTimes(1);
  GetButtonByName("wushuang")->SetAlpha(inputAlpha_ * 0.5);
  TryAutoHideButtonTip("wushuang", buttonTipType_);
  if (!isFirstVisit()) Caption("ATTACKK0_TIP6");
}

}  // namespace control
