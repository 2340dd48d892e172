#include "heroes/missions/cmd_day_mission.h"

#include "core/names.h"
#include "heroes/missions/day_mission_ui.h"
#include "heroes/missions/proxy_day_mission.h"

namespace heroes {

using namespace core::ConstDayMission;

void CmdDayMission::execute(core::NoticeEvent& event) {
  const base::Value body = event.body;
  const std::string_view type = body["type"].text();
  const base::Value& way = body["param"];
  if (type == cmdClose) return SetState(core::STATE_HOUSE);
  if (type == openModule) return DayMissionUi::OpenModule(game, body["state"].toInt(), way);
  if (type == openActive) return DayMissionUi::OpenActive(game, body["cbType"], way["param"]);
  const auto proxy = GetProxy<ProxyDayMission>();
  if (type == missionComplete) proxy->getMissionReward(body["index"].toInt());
  if (type == getSecondBoy) proxy->getAnotherBoy();
  if (type == getGameReward) proxy->getGameWard();
}

}  // namespace heroes
