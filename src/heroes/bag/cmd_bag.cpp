#include "heroes/bag/cmd_bag.h"

#include "core/names.h"
#include "heroes/bag/proxy_bag.h"

namespace heroes {

using namespace core::ConstBag;

void CmdBag::execute(core::NoticeEvent& event) {
  const base::Value body = event.body;
  const std::string_view type = body["type"].text();
  if (type == cmdClose) return SetState(core::STATE_HOUSE);
  const auto proxy = GetProxy<ProxyBag>();
  if (type == openBagCell) return proxy->openLockPropCell(body["tabIndex"].toInt());
  const std::string id = body["id"].textOr("");
  const int num = body["num"].intOr(1);
  if (type == sellBagProp) proxy->sellProp(id, num);
  if (type == throwBagProp) proxy->throwProp(id, num);
  if (type == useBagProp) proxy->useProp(id, num);
}

}  // namespace heroes
