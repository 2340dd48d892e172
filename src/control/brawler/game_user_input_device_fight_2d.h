// game_user_input_device_fight_2d.h
// The controls of brawler stages: a blow that finds its enemy, a charged skill, an assist, the
// special mode and a jump.
//
//   game_user_input_device_fight_2d.cpp  which blow a press becomes, and jumps
//   charge.cpp                           the charge of the skill, and gathering
//   skills.cpp                           skill, assist and special mode
#pragma once

#include "control/brawler/skill_delay_check.h"
#include "control/game_user_input_device.h"
#include "control/widgets/charge_ring.h"
#include "control/widgets/cost_bubble.h"

namespace control {

class GameUserInputDeviceFight2D : public GameUserInputDevice {
 public:
  explicit GameUserInputDeviceFight2D(Desk desk, Joystick::Mode mode = Joystick::MODE_FIX);

  void SetTarget(SceneObject* target) override;
  void Start() override;
  void Stop() override;
  void Update() override;
  void Release() override;

  // The blow that fits where his enemies stand, and where the first before him is.
  std::string ChooseAttack(double& angle) const;

 protected:
  std::optional<double> GetValueByName(std::string_view name) override;
  virtual std::optional<double> GetClickAngle() const;

 private:
  void OnKey(std::string_view id) override;
  void ClickAttack();
  void Jump();
  void PlayBlow(std::string_view action, std::optional<double> angle);

  // charge.cpp
  void InitCharge();
  void FillCharge();
  void UpdateSkill();
  void UpdateGathering(const Button& skill);
  void ShowCharge(const Button& skill);
  void BeginGathering();
  void EndGathering();

  // skills.cpp
  void InitSkills();
  void AskSkill();
  void AskAssist();
  bool Request(bool force, const std::string& skill, bool byHand);
  bool Attack(bool force, const std::string& action);
  void OnSkillTaken();
  void OnSkillOver();
  void OnAssistTaken();
  void ShowCost();
  void ClickWuShuang();
  void OnWushuangPower();
  void GlowWuShuang();
  const world::Assists& assists() const { return desk_.order.brief.assists; }

  int attackButtonTick_ = 0;
  base::Scope heroEvents_;
  base::Handle<> skillOver_;

  // While the button is held before the skill is charged, he gathers, and charges faster.
  bool skillBufferStop_ = false;  // the skill plays
  bool canGather_ = true;         // with the next press
  bool gathers_ = false;
  std::optional<int> heldSince_;  // tick
  base::Ref<world::ParticleEffect> fire_;
  base::Ref<CountDown> countDown_;
  base::Ref<ChargeRing> ring_;

  base::Ref<CostBubble> cost_;
  SkillDelayCheck skillDelayCheck_;
  double skillWaitFrame_ = 1'000'000;
  base::Ref<platform::draw2d::Image> wushuangGlow_;
  std::optional<int> glowTick_;  // none: it does not glow
  bool toldSkill_ = false, toldAssist_ = false;
};

// The same, seen from behind: the hero faces where the camera looks, and steps to the side.
class GameUserInputDevicePoint : public GameUserInputDeviceFight2D {
 public:
  using GameUserInputDeviceFight2D::GameUserInputDeviceFight2D;

 protected:
  std::optional<double> GetClickAngle() const override;
  std::optional<double> FacedAngle() const override { return CameraAngle(); }
};

}  // namespace control
