// day_mission_ui.h
// What there is to do today: first what is done and waits for its reward, then what leads to other
// screens.
#pragma once

#include "common/rules/mission_rules.h"
#include "core/patterns/base_ui.h"
#include "heroes/shared/partical_player.h"
#include "heroes/shared/parts.h"
#include "ui/panel.h"
#include "ui/widgets/lists/cell_list.h"

namespace heroes {

class DayMissionUi : public core::BaseUi {
 public:
  DayMissionUi(core::GameManager& game, ui::SLUIMaker& maker);

  void init() override;
  void refresh() override;
  void release() override;

  // The ways out of a mission, as data names them, too: another screen, whose record may begin
  // anew; or a panel of the server's.
  static void OpenModule(core::GameManager& game, int state, const Value& way);
  static void OpenActive(core::GameManager& game, const Value& request, const Value& form);

 private:
  void OnBuilt();
  void OnTouch(const ui::ItemTouch& touch);

  void Choose(int place);
  void Follow(const Value& mission);
  std::string TurnTo(const std::vector<std::string>& heroes);

  std::string today() const;
  const Value& MissionAt(int place) const;

  ui::SLUIMaker& maker_;
  ui::Panel panel_;
  common::Missions missions_;
  Ref<ui::CellList> list_;
  ParticalPlayer stars_;  // out of a reward that was taken
  Value goesTo_;          // the mission to which it leads when it has gone; none: to the hub
};

}  // namespace heroes
