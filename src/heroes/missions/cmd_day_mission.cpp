#include "heroes/missions/cmd_day_mission.h"

#include "core/names.h"
#include "heroes/missions/proxy_day_mission.h"

namespace heroes {

using namespace core::ConstDayMission;
using base::Value;

void CmdDayMission::execute(core::NoticeEvent& event) {
  const Value body = event.body;
  const std::string_view type = body["type"].text();
  if (type == cmdClose) return SetState(core::STATE_HOUSE);
  if (type == openModule) return OpenModule(body);
  if (type == openActive) {
    return ShowCallCbUI(
        "activity", Value::Record({{"cbType", body["cbType"]}, {"param", body["param"]["param"]}}));
  }
  const auto proxy = GetProxy<ProxyDayMission>(core::ModuleConfige::dayMission, proxyDayMission);
  if (type == missionComplete) proxy->getMissionReward(body["index"].toInt());
  if (type == getSecondBoy) proxy->getAnotherBoy();
  if (type == getGameReward) proxy->getGameWard();
}

// `param` is what the mission says of the way: {clearStyle, param: how that screen is to open}.
void CmdDayMission::OpenModule(const Value& body) {
  const int state = body["state"].toInt();
  const Value& way = body["param"];
  const auto record = GetStateItem(state);
  if (record && way["clearStyle"].toBool()) record->clearStyle();
  game.SetState(state, way["param"]);
}

}  // namespace heroes
