// role.h
// One hero: what he is worth, what he can wear, and what he can do. He stands in the hub's light
// beside the panel, turns under the player's finger and tries on whatever is chosen.
#pragma once

#include <array>

#include "core/patterns/base_ui.h"
#include "device/screen/click_manager.h"
#include "heroes/role/role_control_box.h"
#include "ui/panel.h"

namespace heroes {

class Role : public core::BaseUi {
 public:
  Role(core::GameManager& game, ui::SLUIMaker& maker);

  void init() override;
  void refresh() override;
  void release() override;

 private:
  void Open();
  void OnBuilt();
  void OnShown();
  void BorrowHero(bool on);
  void OnBack(base::Event& key);
  void Leave();

  // What it shows.
  core::Hero hero() const;
  const Clothing* selected() const;
  void ChooseFirst();
  void ShowClothes();
  void ShowChosen();
  std::string ChestOf(const Clothing& clothing) const;
  void ShowWorth(bool counting);
  void Celebrate();
  void StopStars();
  void ShowSkills();
  void ShowExperience(bool on);
  void PointForGuide();

  // What the player does.
  void OnTouch(const ui::ItemTouch& touch);
  void Act(const std::string& key);
  void OnGuideClick(const std::string& key);
  void OnFinger(const device::Click& click);
  void ShowHero();
  void Select(int slot);
  void Wear(const Clothing& clothing, const base::Callback<>& worn = {});
  void AskForFixed();
  void Forge();
  void FollowForge();
  RoleControlBox::Work ForgeWork() const;
  Clothing PaysWithSouls() const;
  void RaiseSkill(const char* skill);
  void LearnToJump();
  void TellOfAssists();

  ui::SLUIMaker& maker_;
  const Ref<RoleControlBox> box_;
  ui::Panel panel_;
  const Wardrobe wardrobe_;
  std::string roleId_;  // in the player's record
  std::vector<Clothing> clothes_;
  int slot_ = -1;         // chosen; none yet
  int forgedLevel_ = -1;  // of the clothing in the forge; -1: it is closed
  bool stands_ = false;   // it has come into sight
  bool woreForFixed_ = false, askedForFixed_ = false;
  std::array<Ref<RoleBar>, 4> bars_;
  Ref<ExperienceBar> roleExp_, clothExp_;
  ParticalPlayer stars_;
  std::string sound_;  // of the stars, its key

  std::optional<int> turnsFrom_;  // where the finger was
  double yaw_ = 0;
};

}  // namespace heroes
