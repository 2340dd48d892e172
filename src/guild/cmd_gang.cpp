#include "guild/cmd_gang.h"

#include "core/states/state_records.h"
#include "guild/const_gang.h"
#include "guild/proxy_gang.h"

namespace guild {

using base::Value;

void CmdGang::execute(core::NoticeEvent& event) {
  const Value order = event.body;
  const std::string type = order["type"].textOr("");
  if (type == ConstGang::closeGang) {
    if (curState() == core::STATE_GANG) SetState(core::STATE_HOUSE);
    return;
  }
  if (type == ConstGang::cmdTypeOpenWarActive) return OpenActivity(order);
  if (type == ConstGang::cmdTypeGangDetailInfoRefresh) {
    return DispatchEvent(core::ModuleConfige::gang, ConstGang::gangDetailDataChange,
                         Value::Record({{"moduleKey", ConstGang::gangDetailInfoList}}));
  }
  const auto proxy = GetProxy<ProxyGang>(core::ModuleConfige::gang, ConstGang::proxyGang);
  if (proxy) proxy->Ask(type, order);
}

// The map opens this activity's panel at once, and leads back here.
void CmdGang::OpenActivity(const Value& order) {
  constexpr int kActivities = 1;
  auto& map = GetStateItem<core::StateMap>();
  map.clearStyle();
  map.closeOpen = nullptr;  // of an earlier fight
  map.type = kActivities;
  map.sltInstance = order["id"].textOr("");
  map.backState = core::STATE_GANG;
  SetState(core::STATE_MAP);
}

}  // namespace guild
