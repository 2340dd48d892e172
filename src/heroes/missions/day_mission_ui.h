// day_mission_ui.h
// What there is to do today: first what is done and waits for its reward, then what leads to other
// screens.
#pragma once

#include <optional>

#include "common/rules/mission_rules.h"
#include "core/patterns/base_ui.h"
#include "heroes/shared/parts.h"
#include "ui/widgets/lists/cell_list.h"

namespace heroes {

class DayMissionUi : public core::BaseUi {
 public:
  DayMissionUi(core::GameManager& game, ui::SLUIMaker& maker) : BaseUi(game), maker_(maker) {}

  void init() override;
  void refresh() override;
  void release() override;

  const base::PropertyTable& properties() const override;

 private:
  void OnBuilt();
  void OnTable(const Value& names, const Value& values);
  void OnRecord(const Value& names, const Value& values);
  void OnReward(core::NoticeEvent& event);
  void OnTouch(const ui::ItemTouch& touch);
  void TweenCallBack(const std::string& name);

  void Choose(int place);
  void Hide();
  void Follow(const Value& way);
  void Send(Text type, std::initializer_list<std::pair<std::string_view, Value>> body = {});

  std::string today() const;
  const Value& MissionAt(int place) const;

  ui::SLUIMaker& maker_;
  bool isOpen_ = false;
  Value table_, record_;
  common::Missions missions_;
  Ref<ui::CellList> list_;
  Value goesTo_;  // where the panel leads when it has gone; none: to the hub
};

}  // namespace heroes
