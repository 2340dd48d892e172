// What is more than a blow: the charged skill, the assist and the special mode. Each shows when it
// is ready and what it costs, and one that was pressed too early comes with the next action.
#include "control/brawler/game_user_input_device_fight_2d.h"
#include "device/system/equipment.h"
#include "world/world.h"

namespace control {

using base::MakeRef;
using world::WorldEvent;

void GameUserInputDeviceFight2D::InitSkills() {
  Button& special = *GetButtonByName("wushuang");
  special.SetAlpha(inputAlpha_ * 0.5);  // its glow shows when it is ready
  wushuangGlow_ = MakeRef<platform::draw2d::Image>(desk_.picture("wushuangback"));
  wushuangGlow_->SetScale(special.scaleX());
  wushuangGlow_->SetPosition(special.x(), special.y());
  wushuangGlow_->SetAlpha(0);
  wushuangGlow_->touchable = false;
  buttonContain_->Add(wushuangGlow_);

  const Button& assist = *GetButtonByName("help");
  const double scale = desk_.equipment.minScale();
  cost_ = MakeRef<CostBubble>(desk_.picture("bubble_level"));
  cost_->SetScale(scale);
  cost_->SetPosition(assist.x() - 80 * scale, assist.y() - 60 * scale);
  buttonContain_->Add(cost_);
}

void GameUserInputDeviceFight2D::SetTarget(SceneObject* target) {
  heroEvents_.Clear();
  skillOver_.Cancel();
  skillDelayCheck_.Clear();
  if (gathers_) EndGathering();
  GameUserInputDevice::SetTarget(target);
  if (!target || buttons_.empty()) return;
  FillCharge();
  ShowCost();
  const world::World& world = target->world;
  skillWaitFrame_ = world.fight.fightConfig()["skillWaitFrame"].numberOr(skillWaitFrame_);
  Button& special = *GetButtonByName("wushuang");
  special.SetBufferMax(world.fight.fightConfig()["wushuangMax"].toNumber());
  OnWushuangPower();  // with new controls it may be full
  const auto hear = [&](base::Dispatcher& source, const char* event, std::function<void()> call) {
    heroEvents_.Own(source.Listen(event, Heard(std::move(call))));
  };
  hear(*target, WorldEvent::WUSHUANG_POWER, [this] { OnWushuangPower(); });
  hear(*target, WorldEvent::HITED, [this] {
    if (!gathers_) return;
    canGather_ = false;
    EndGathering();
  });
  hear(target->world.scene, WorldEvent::ENTER_FRAME, [this] {
    ring_->Step();
    GlowWuShuang();
    // They go with their buttons.
    wushuangGlow_->SetVisible(GetButtonByName("wushuang")->visible());
    cost_->SetVisible(!cost_->kind().empty() && GetButtonByName("help")->visible());
  });
}

void GameUserInputDeviceFight2D::Release() {
  const base::Ref<GameUserInputDevice> keep(this);
  GameUserInputDevice::Release();
  countDown_->Dispose();
  ring_->Dispose();
}

// ---- Skill and assist

void GameUserInputDeviceFight2D::AskSkill() {
  if (GetButtonByName("attackK0")->IsReady()) Request(false, "K1", true);
}

void GameUserInputDeviceFight2D::AskAssist() {
  if (target()->yuanZhuTimes() < assists().most) {
    Request(false, "K0", true);
  } else {
    Caption("YUANZHU_TIP");
  }
}

// One that he cannot play now is tried again when his next action begins: a skill once, and then
// nothing holds it back; an assist as long as the time since the press allows.
bool GameUserInputDeviceFight2D::Request(bool force, const std::string& skill, bool byHand) {
  SceneObject* hero = target();
  if (!hero) return false;
  const bool isSkill = skill == "K1";
  if (hero->wushuang() == 0 && (force || IsAcceptInput()) && Attack(force, skill)) {
    if (target()) isSkill ? OnSkillTaken() : OnAssistTaken();  // he may have been sent away
    return true;
  }
  if (isSkill) GetButtonByName("attackK0")->KeepCharge();
  if (force) return false;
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
  if (!desk_.order.isLesson()) {
    Caption("ATTACKK0_TIP");
  } else if (!std::exchange(toldSkill_, true)) {
    Caption("ATTACKK0_TIP1");
  }
  TryAutoHideButtonTip("attackK0", buttonTipType_);
  GetButtonByName("attackK0")->SetBufferNow(0);
  target()->skillBufferNow = 0;
  skillBufferStop_ = true;
  canGather_ = false;
  skillOver_.Cancel();
  skillOver_ = target()->Listen(WorldEvent::CHANGE_ACTION,
                                {this, [this](base::Event& event) {
                                   if (!event.data["oldAction"].same(event.data["newAction"]))
                                     OnSkillOver();
                                 }});
}

void GameUserInputDeviceFight2D::OnSkillOver() {
  skillOver_.Cancel();
  skillBufferStop_ = false;
  if (std::exchange(guideSkill_, false)) Dispatch(WorldEvent::GUIDE_PLAY_SKILL_OVER);
}

void GameUserInputDeviceFight2D::OnAssistTaken() {
  const int times = target()->yuanZhuTimes(), free = target()->yuanZhuFree;
  skillDelayCheck_.Clear();
  TryAutoHideButtonTip("help", buttonTipType_);
  if (desk_.GivePhpAsk) desk_.GivePhpAsk(1);
  if (desk_.order.isLesson() && !std::exchange(toldAssist_, true)) {
    Caption("ATTACKK0_TIP2");
  } else if (times <= free && !desk_.order.isLesson()) {
    Caption("ATTACKK0_TIP3");
  } else {
    Caption(times > free && times <= free + assists().items ? "ATTACKK0_TIP4" : "ATTACKK0_TIP5");
  }
  if (times >= assists().most) GetButtonByName("help")->SetAlpha(0.3);
  ShowCost();
}

// What the next assist costs: one of the whistles that are left, or so much money.
void GameUserInputDeviceFight2D::ShowCost() {
  const int times = target()->yuanZhuTimes(), free = target()->yuanZhuFree;
  const bool isFree = times >= assists().most || times < free;
  const bool isMoney = times >= free + assists().items;
  const bool isAnother = cost_->Show(isFree ? "" : isMoney ? "money" : "prop");
  cost_->SetFigure(std::to_string(isMoney ? assists().price : free + assists().items - times));
  if (!isAnother) return;
  if (isMoney) return cost_->SetPicture(desk_.picture("zunshi"));
  if (!desk_.GetPropTexture) return;
  desk_.GetPropTexture("prop536", [bubble = base::Weak<CostBubble>(cost_)](const auto& picture) {
    const auto cost = bubble.Lock();
    if (cost && cost->kind() == "prop") cost->SetPicture(picture);
  });
}

// ---- The special mode

void GameUserInputDeviceFight2D::OnWushuangPower() {
  Button& special = *GetButtonByName("wushuang");
  const bool isReady = target()->GetWuShuangScale() >= 1;
  special.SetBufferNow(isReady ? special.bufferMax() : 0);
  if (!isReady) return;
  if (showTipObj_ && showTipObj_->buttonID == "wushuang") {
    const Tip tip = *std::exchange(showTipObj_, {});
    ShowButtonTip(tip.buttonID, tip.autoRemove, tip.type);
  }
  if (!glowTick_) glowTick_ = 0;
}

void GameUserInputDeviceFight2D::GlowWuShuang() {
  constexpr int kHalf = 20;
  constexpr double kStep = 0.04;
  if (!glowTick_) return;
  *glowTick_ = (*glowTick_ + 1) % (2 * kHalf);
  wushuangGlow_->SetAlpha(kStep * (*glowTick_ < kHalf ? *glowTick_ : 2 * kHalf - *glowTick_));
}

void GameUserInputDeviceFight2D::ClickWuShuang() {
  SceneObject& hero = *target();
  if (hero.GetWuShuangScale() < 1) return;
  glowTick_.reset();
  wushuangGlow_->SetAlpha(0);
  hero.SetWushuang(1);
  hero.AddWuShuangTimes(1);
  TryAutoHideButtonTip("wushuang", buttonTipType_);
  if (!desk_.order.isLesson()) Caption("ATTACKK0_TIP6");
}

}  // namespace control
