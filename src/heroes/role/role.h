// role.h
// One hero: what he is worth, what he can wear, and what he can do. He stands in the hub's light
// beside the panel, turns under the player's finger and tries on whatever is chosen.
#pragma once

#include <array>

#include "core/patterns/base_ui.h"
#include "device/screen/click_manager.h"
#include "heroes/role/role_control_box.h"

namespace hub {
class SafeHouse;
}

namespace heroes {

class Role : public core::BaseUi {
 public:
  Role(core::GameManager& game, ui::SLUIMaker& maker);

  void init() override;
  void refresh() override;
  void release() override;

  const base::PropertyTable& properties() const override;

 private:
  Ref<hub::SafeHouse> house();  // null once the game ends
  void OnBuilt();
  void OnTables(const Value& names, const Value& values);
  void OnRecord(const Value& names, const Value& values);
  void OnChange(core::NoticeEvent& event);
  void TweenEndCallback(const std::string& name);
  void Leave();
  void Set(std::string_view key, std::initializer_list<std::pair<std::string_view, Value>> changes);

  // What it shows.
  const Clothing* selected() const;
  void ShowClothes();
  void ShowChosen();
  void ShowWorth(bool counting);
  void ShowSkills();

  // What the player does.
  void OnTouch(const ui::ItemTouch& touch);
  void OnFinger(const device::Click& click);
  void ShowHero();
  void Select(int slot);
  void AskForFixed();
  void Forge();
  void Announce(const Clothing& risen);
  RoleControlBox::Work ForgeWork() const;
  void RaiseSkill(const char* skill);
  void Send(Text type, std::initializer_list<std::pair<std::string_view, Value>> body);

  ui::SLUIMaker& maker_;
  const Ref<RoleControlBox> box_;
  HeroData data_;
  bool isOpen_ = false, hasData_ = false;
  std::string roleId_;
  std::vector<Clothing> clothes_;
  int slot_ = -1;         // chosen; none yet
  int forgedLevel_ = -1;  // of the clothing in the forge; -1: it is closed
  bool askedForFixed_ = false;
  std::array<Ref<RoleBar>, 4> bars_;
  base::Scope refreshing_;
  bool waits_ = false;

  std::optional<int> turnsFrom_;  // where the finger was
  double yaw_ = 0;
};

}  // namespace heroes
