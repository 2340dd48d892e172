#include "heroes/missions/day_mission_ui.h"

#include "base/properties/properties_builder.h"
#include "common/time/game_day.h"
#include "core/names.h"
#include "heroes/missions/mission_row.h"
#include "ui/descriptions/sl_ui_config_manager.h"

namespace heroes {

using namespace core::ConstDayMission;
using core::ModuleConfige::dayMission;

namespace {

constexpr const char* kList = "scroll_area";
constexpr ui::CellList::Grid kRows{.stepX = 576, .stepY = 160, .showWidth = 576, .showHeight = 516};

}  // namespace

const base::PropertyTable& DayMissionUi::properties() const {
  static const base::PropertyTable table =
      base::PropertyTable::Of<DayMissionUi>("DayMissionUi", &Node::Properties())
          .Method<&DayMissionUi::TweenCallBack>("TweenCallBack", base::kData);
  return table;
}

// ---- From opening to closing

void DayMissionUi::init() {
  if (std::exchange(isOpen_, true)) return;
  game.notice.addEventListener(getReward, {this, &DayMissionUi::OnReward});
  maker_.MakeUIByLoadConfig(dayMission, "res/cfg/uiConfig_dayMission.cfg", {},
                            {this, &DayMissionUi::OnTouch}, this, {this, &DayMissionUi::OnBuilt});
}

void DayMissionUi::OnBuilt() {
  list_ = MakeRef<ui::CellList>(maker_, std::string(dayMission), kList);
  list_->make = [this] { return MakeRef<MissionRow>(maker_); };
  list_->fill = [this](Node& row, int place) {
    const Value& mission = MissionAt(place);
    static_cast<MissionRow&>(row).Show(mission, place < int(missions_.complete.size()),
                                       common::StepsOf(mission, record_, today()));
  };
  list_->buttonOf = [](Node& row) { return Ref<Node>(static_cast<MissionRow&>(row).button()); };
  list_->chosen = {this, &DayMissionUi::Choose};
  GetConData({"dayMission"}, {this, &DayMissionUi::OnTable});
}

void DayMissionUi::OnTable(const Value&, const Value& values) {
  table_ = values[0];
  if (isOpen_) GetUsrData({"all"}, {this, &DayMissionUi::OnRecord});
}

void DayMissionUi::OnRecord(const Value&, const Value& values) {
  record_ = values[0];
  refresh();
}

void DayMissionUi::release() {
  if (!std::exchange(isOpen_, false)) return;
  game.notice.removeEventListener(getReward, {this, &DayMissionUi::OnReward});
  if (list_) std::exchange(list_, {})->Release();
  maker_.ReleaseSLModuleUI(dayMission);
  missions_ = {};
  table_ = record_ = Value();
  Follow(std::exchange(goesTo_, {}));
}

// ---- What it shows

void DayMissionUi::refresh() {
  if (!list_ || !record_.isRecord()) return;
  missions_ = common::MissionsOf(table_, record_, today());
  const int count = int(missions_.complete.size() + missions_.open.size());
  list_->Show(kRows, count, true);
  maker_.ResetItemShow(dayMission, Value::Record({{"key", "allDone"}, {"visible", count == 0}}));
}

void DayMissionUi::OnReward(core::NoticeEvent&) {
  PlaySound("res/sound/fight_prize.mp3");
  refresh();
}

std::string DayMissionUi::today() const { return common::CreateDateString(double(GetTime())); }

const Value& DayMissionUi::MissionAt(int place) const {
  const auto& [complete, open] = missions_;
  const std::size_t at = std::size_t(place);
  return at < complete.size() ? complete[at] : open[at - complete.size()];
}

// ---- What the player does

void DayMissionUi::OnTouch(const ui::ItemTouch& touch) {
  if (list_ && list_->OnTouch(touch)) return;
  if (touch.key == "close" && touch.type == ui::SLMouseEvent::TYPE_CLICK) Hide();
}

void DayMissionUi::Choose(int place) {
  const Value& mission = MissionAt(place);
  if (place < int(missions_.complete.size())) {
    return Send(missionComplete, {{"index", mission["index"]}});
  }
  goesTo_ = mission["do"];
  Hide();
}

void DayMissionUi::Hide() {
  const auto* description = maker_.GetModuleConfig(dayMission);
  maker_.HideSLModuleUI(dayMission, description->data["hideTweenConfig"]);
}

void DayMissionUi::TweenCallBack(const std::string& name) {
  if (name == "close" && isOpen_) Send(cmdClose);
}

// {type: "openModule", state, clearStyle, param} or {type: "openActive", cbType, param}
void DayMissionUi::Follow(const Value& way) {
  const Text type = way["type"].text();
  if (type == openModule) Send(openModule, {{"state", way["state"]}, {"param", way}});
  if (type == openActive) Send(openActive, {{"cbType", way["cbType"]}, {"param", way}});
}

void DayMissionUi::Send(Text type, std::initializer_list<std::pair<std::string_view, Value>> body) {
  Value order = Value::Record(body);
  order.Set("type", type);
  DispatchEvent(dayMission, cmdDayMission, order);
}

}  // namespace heroes
