#include "heroes/missions/day_mission_ui.h"

#include <algorithm>

#include "common/time/game_day.h"
#include "core/ground.h"
#include "core/names.h"
#include "core/player/player.h"
#include "core/states/cstate.h"
#include "device/device.h"
#include "device/screen/device_manager.h"
#include "heroes/missions/mission_row.h"
#include "heroes/missions/proxy_day_mission.h"
#include "hub/safe_house.h"

namespace heroes {

using namespace core::ConstDayMission;

namespace {

constexpr const char* kList = "scroll_area";
constexpr ui::CellList::Grid kRows{.stepX = 576, .stepY = 160, .showWidth = 576, .showHeight = 516};

}  // namespace

DayMissionUi::DayMissionUi(core::GameManager& game, ui::SLUIMaker& maker)
    : BaseUi(game),
      maker_(maker),
      panel_(maker, *this, "res/cfg/uiConfig_dayMission.cfg",
             std::string(core::ModuleConfige::dayMission)),
      stars_(maker, "res/nomalRes/dress/zhuangbei.pex", "starW") {
  panel_.onBuilt = {this, &DayMissionUi::OnBuilt};
  panel_.onTouch = {this, &DayMissionUi::OnTouch};
  panel_.onHidden = [this] { SetState(core::STATE_HOUSE); };
}

// ---- From opening to closing

void DayMissionUi::init() { panel_.Open(); }

void DayMissionUi::OnBuilt() {
  list_ = MakeRef<ui::CellList>(maker_, panel_.module(), kList);
  list_->make = [this] { return MakeRef<MissionRow>(maker_); };
  list_->fill = [this](Node& row, int place) {
    const Value& mission = MissionAt(place);
    static_cast<MissionRow&>(row).Show(mission, place < int(missions_.complete.size()),
                                       common::StepsOf(mission, game.player.record(), today()));
  };
  list_->buttonOf = [](Node& row) { return Ref<Node>(static_cast<MissionRow&>(row).button()); };
  list_->chosen = {this, &DayMissionUi::Choose};
  panel_.Set("renewal", {{"text", "每天" + common::DayBegins(double(GetTime()))}});
  refresh();
}

void DayMissionUi::release() {
  if (list_) std::exchange(list_, {})->Release();
  stars_.Stop();
  panel_.Close();
  missions_ = {};
  Follow(std::exchange(goesTo_, {}));
}

// ---- What it shows

void DayMissionUi::refresh() {
  if (!list_) return;
  missions_ = game.player.profile.missions(today());
  const int count = int(missions_.complete.size() + missions_.open.size());
  list_->Show(kRows, count, true);
  panel_.Set("allDone", {{"visible", count == 0}});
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
  if (touch.key == "close" && touch.type == ui::SLMouseEvent::TYPE_CLICK) panel_.Hide();
}

void DayMissionUi::Choose(int place) {
  const Value& mission = MissionAt(place);
  if (place >= int(missions_.complete.size())) {
    goesTo_ = mission;
    return panel_.Hide();
  }
  using platform::draw2d::Point;
  constexpr Point kRewards{220, 96};  // their middle in a row
  const Ref<Node> row = list_->CellOf(place);
  const Point at =
      row ? game.ground.device.layers.stelvoParticleContain->ToLocal(row->ToStage(kRewards))
          : Point{};
  const auto answered = [this, at](const core::Reply& reply) {
    if (reply.done()) {
      PlaySound("res/sound/fight_prize.mp3");
      stars_.playPartical(at);
    }
    refresh();  // also when it was refused: a new day may have begun
  };
  GetProxy<ProxyDayMission>()->getMissionReward(mission["index"].toInt(), opening.Guard(answered));
}

// `do` is {type: "openModule", state, clearStyle, param} or {type: "openActive", cbType, param}.
void DayMissionUi::Follow(const Value& mission) {
  const Value way = mission["do"].Clone();
  const auto heroes = common::HeroesFor(mission, game.player.record());
  if (!heroes.empty()) Value(way["param"]).Set("roleId", TurnTo(heroes));
  if (way["type"].text() == openModule) OpenModule(game, way["state"].toInt(), way);
  if (way["type"].text() == openActive) OpenActive(game, way["cbType"], way["param"]);
}

// The screens of heroes are about who stands in the hub: he stays if he is one of them. Gives his
// key in the table.
std::string DayMissionUi::TurnTo(const std::vector<std::string>& heroes) {
  const auto hub = hub::SafeHouse::Of(game);
  const std::string shown = hub ? hub->RoleStateObject()["roleId"].textOr("") : "";
  if (std::ranges::find(heroes, shown) != heroes.end()) return game.player.heroes.Find(shown).type;
  const std::string type = game.player.heroes.Find(heroes.front()).type;
  if (hub) hub->ShowHero(type);
  return type;
}

void DayMissionUi::OpenModule(core::GameManager& game, int state, const Value& way) {
  const auto record = game.facade.GetStateItem(state);
  if (record && way["clearStyle"].toBool()) record->clearStyle();
  game.SetState(state, way["param"]);
}

void DayMissionUi::OpenActive(core::GameManager& game, const Value& request, const Value& form) {
  game.ShowCallCbUI("activity", Value::Record({{"cbType", request}, {"param", form}}));
}

}  // namespace heroes
