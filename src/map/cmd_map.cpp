#include "map/cmd_map.h"

#include "core/names.h"
#include "core/states/state_records.h"
#include "map/map_data.h"
#include "map/proxy_map.h"

namespace map {

using core::StateMap;
using namespace core::ConstMap;

void CmdMap::execute(core::NoticeEvent& event) {
  const Value order = event.body;
  const std::string_view type = order["type"].text();
  if (type == sendCloseMsg) return Close(order);
  if (type == sendWarMsg) return StartFight(order);
  if (type == showGameCfg) return ShowStage(order);
  AskServer(type, order);
}

void CmdMap::Close(const Value& order) {
  if (order["closeOpen"].toBool()) {
    SetState(core::STATE_HOUSE);
    return game.CallFun(order["closeOpen"]);
  }
  SetState(order["backState"].intOr(core::STATE_HOUSE));
}

void CmdMap::StartFight(const Value& order) {
  auto& state = GetStateItem<StateMap>();
  // The hub waits behind a stage that another screen has handed in.
  const bool leaves = state.instanceCfg.toBool() && !state.instanceCfg["caseShowCWin"].toBool();
  if (leaves) SetState(core::STATE_HOUSE);
  state.clearStyle();
  DispatchEvent(core::ModuleConfige::game, core::ConstGame::cmdGame,
                Value::Record({{"type", core::ConstGame::cmdStartGame},
                               {"request", order["request"]}}));
}

void CmdMap::ShowStage(const Value& order) {
  auto& state = GetStateItem<StateMap>();
  state.clearStyle();
  state.type = MapData::OTHERS;
  state.instanceCfg = order["instanceCfg"];
  state.resListCfg = order["resListCfg"];
  state.closeOpen = order["closeOpen"];
  SetState(core::STATE_MAP);
}

bool CmdMap::AskServer(std::string_view type, const Value& order) {
  const auto proxy = GetProxy<ProxyMap>(core::ModuleConfige::map, proxyMap);
  const Value& callBack = order["callBack"];
  const std::string group = order["groupid"].textOr("");
  const int kind = order["mapType"].toInt();
  if (type == sendGetBestJudgeReword) return proxy->GetBestJudgeReword(group, kind, 0);
  if (type == sendGetAllPasssReword) return proxy->GetBestJudgeReword(group, kind, 1);
  if (type == sendGetUserList) return proxy->GetUserList(group, callBack, kind);
  if (type == sendShare) return proxy->sendShare(order["gr_id"].textOr(""));
  if (type == sendBuyFBTime) return proxy->BuyFBTime(callBack);
  Value payload = Value::Record();
  for (const char* key : {"roleid", "gr_id", "in_id", "gang_id"}) {
    if (order.has(key)) payload.Set(key, order[key]);
  }
  if (type == sendGoSweep) return proxy->GoSweep(payload, callBack);
  if (type == sendGetBang) return proxy->GetBang(payload, callBack);
  return false;
}

}  // namespace map
