// game_user_input_device_fight_2d.h
// The controls of brawler stages: a blow that finds its enemy, a charged skill, an assist, the
// special mode and a jump.
//
//   game_user_input_device_fight_2d.cpp  which blow a press becomes, and jumps
//   brawler_skills.cpp                   skill, assist and special mode, with their gauges
#pragma once

#include "control/game_user_input_device.h"
#include "control/skill_delay_check.h"

namespace control {

class GameUserInputDeviceFight2D : public GameUserInputDevice {
 public:
  explicit GameUserInputDeviceFight2D(Desk desk, Joystick::Mode mode = Joystick::MODE_FIX);

  void SetTarget(SceneObject* target) override;
  void Start() override;
  void Update() override;
  void Release() override;

  // The blow that fits where his enemies stand.
  std::string ChooseAttack(double& angle) const;

 protected:
  std::optional<double> GetValueByName(std::string_view name) override;
  void ClearValueByName(std::string_view name) override;
  virtual std::optional<double> GetClickAngle() const;

 private:
  void OnKey(const std::string& id);
  bool ClickAttack();
  void Jump();
  void PlayBlow(std::string_view action, std::optional<double> angle);

  // brawler_skills.cpp
  void InitSkills();
  void UpdateSkill();
  void ShowCharge();
  void AskSkill();
  void AskAssist();
  bool Request(bool force, const std::string& skill, bool byHand);
  bool Attack(bool force, const std::string& action);
  void OnSkillTaken();
  void OnAssistTaken();
  void BeginBoost();
  void EndBoost();
  void ClickWuShuang();
  void OnWushuangPower();
  void GlowWuShuang();
  bool isFirstVisit() const;

  int clickTimes_ = 0;          // presses that wait for a frame that takes them
  double attackButtonTime_ = 0;  // ms
  base::Handle<> heroEvents_[2], taken_, glow_;

  // The charge of the skill: units in a frame, more while he gathers.
  double skillBufferSpeed_ = 1;
  int boostCall_ = 0;
  bool skillBufferStop_ = false, canBoost_ = true, boosted_ = false;
  base::Ref<world::ParticleEffect> gathering_;
  base::Ref<platform::draw2d::TextField> countdown_;

  int yuanZhuMax_ = 3, yuanZhuProp_ = 2, yuanZhuMoney_ = 1;  // assists: all, and by what is paid
  SkillDelayCheck skillDelayCheck_;
  double skillWaitFrame_ = 1'000'000;
  base::Ref<platform::draw2d::Image> wushuangGlow_;
  int glowFrame_ = 0;
  bool toldSkill_ = false, toldAssist_ = false;
};

}  // namespace control
