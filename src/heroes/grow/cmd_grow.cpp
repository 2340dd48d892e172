#include "heroes/grow/cmd_grow.h"

#include "core/names.h"
#include "heroes/grow/proxy_grow.h"

namespace heroes {

using namespace core::ConstGrow;

void CmdGrow::execute(core::NoticeEvent& event) {
  const base::Value body = event.body;
  const std::string_view type = body["type"].text();
  if (type == cmdTypeClose) return SetState(core::STATE_HOUSE);
  const auto proxy = GetProxy<ProxyGrow>();
  const std::string roleId = body["roleId"].textOr("");
  if (type == cmdTypeAwake) proxy->RoleGrow(roleId, body["id"].textOr(""));
  if (type == cmdTypeUnlock) proxy->RoleUnlock(roleId);
}

}  // namespace heroes
