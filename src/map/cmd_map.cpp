#include "map/cmd_map.h"

#include "core/names.h"
#include "core/states/state_records.h"
#include "map/proxy_map.h"
#include "stage/order/order.h"

namespace map {

using base::Value;
using core::Reply, core::StateMap;
using namespace core::ConstMap;

namespace {

// A function of data hears this part of the answer, or a text when nobody knows how it went. What
// is refused the player reads.
ProxyMap::Answer ForData(core::GameManager& game, const Value& callBack,
                         const char* part = "returndata") {
  if (callBack.isNothing()) return {};
  return [&game, callBack, part](const Reply& reply) {
    if (reply.done()) callBack({reply.whole[part]});
    if (reply.kind == Reply::Damaged) callBack({game.configuration.text("base", "net_return_err")});
    if (reply.kind == Reply::Silent) callBack({game.configuration.text("base", "net_err")});
  };
}

}  // namespace

void CmdMap::execute(core::NoticeEvent& event) {
  const Value order = event.body;
  const std::string_view type = order["type"].text();
  if (type == sendCloseMsg) return Leave(game, order["closeOpen"], order["backState"].intOr(-1));
  if (type == sendWarMsg) {
    if (auto fight = stage::OrderOf(order["request"])) BeginFight(game, fight_, *std::move(fight));
    return;
  }
  if (type == showGameCfg) {
    return StateMap::HandIn(game.facade, order["instanceCfg"], order["resListCfg"],
                            order["closeOpen"]);
  }
  AskServer(type, order);
}

void CmdMap::AskServer(std::string_view type, const Value& order) {
  const auto proxy = GetProxy<ProxyMap>();
  const auto text = [&](const char* key) { return order[key].textOr(""); };
  const int kind = order["mapType"].toInt();
  const ProxyMap::Answer answer = ForData(game, order["callBack"]);
  if (type == sendGetBestJudgeReword) proxy->GetBestJudgeReword(text("groupid"), kind);
  if (type == sendGetAllPasssReword) {
    proxy->GetBestJudgeReword(text("groupid"), kind, ProxyMap::ForWinning);
  }
  if (type == sendGetUserList) proxy->GetUserList(text("groupid"), answer, kind);
  if (type == sendShare) proxy->sendShare(text("gr_id"));
  if (type == sendBuyFBTime) proxy->BuyFBTime(answer);
  if (type == sendGetBang) proxy->GetBang(text("gang_id"), answer);
  if (type == sendGoSweep) {
    proxy->GoSweep(text("roleid"), text("gr_id"), text("in_id"),
                   ForData(game, order["callBack"], "returndataNew"));
  }
}

void BeginFight(core::GameManager& game, const FightSlot& fight, world::FightOrder order) {
  auto& state = game.facade.GetStateItem<StateMap>();
  // The hub waits behind a stage that another screen has handed in.
  const bool leaves = state.instanceCfg.toBool() && !state.instanceCfg["caseShowCWin"].toBool();
  if (leaves) game.facade.SetState(core::STATE_HOUSE);
  state.clearStyle();
  fight(std::move(order));
}

void Leave(core::GameManager& game, const Value& closeOpen, int backState) {
  const Value call = closeOpen;  // leaving clears the record
  const bool calls = call.toBool();
  game.facade.SetState(calls || backState < 0 ? core::STATE_HOUSE : backState);
  if (calls) game.CallFun(call);
}

}  // namespace map
