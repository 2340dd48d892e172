#include "guild/cmd_gang.h"

#include "core/states/state_records.h"
#include "guild/proxy_gang.h"
#include "protocol/game_type.h"

namespace guild {

using base::Value;

void CmdGang::execute(core::NoticeEvent& event) {
  const Value order = event.body;
  const std::string type = order["type"].textOr("");
  if (type == ConstGang::closeGang) return Leave(game);
  if (type == ConstGang::cmdTypeOpenWarActive) return OpenActivity(game, order["id"].textOr(""));
  if (type == ConstGang::cmdTypeGangDetailInfoRefresh) {
    return DispatchEvent(core::ModuleConfige::gang, ConstGang::gangDetailDataChange,
                         Value::Record({{"moduleKey", ConstGang::gangDetailInfoList}}));
  }
  if (const auto proxy = GetProxy<ProxyGang>()) proxy->Ask(type, order);
}

void Leave(core::GameManager& game) {
  if (game.facade.curState() == core::STATE_GANG) game.SetState(core::STATE_HOUSE);
}

void OpenActivity(core::GameManager& game, const std::string& id) {
  auto& map = game.facade.GetStateItem<core::StateMap>();
  map.clearStyle();
  map.closeOpen = nullptr;  // of an earlier fight
  map.type = int(protocol::GameType::Activity);
  map.sltInstance = id;
  map.backState = core::STATE_GANG;
  game.SetState(core::STATE_MAP);
}

}  // namespace guild
