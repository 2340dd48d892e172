/*
 * Turns a notice into the matching call of ProxyShop by its type. Closing only changes the state
 * and returns before the proxy is fetched.
 */
#include "heroes/shop/cmd_shop.h"

#include "core/names.h"
#include "heroes/shop/proxy_shop.h"

namespace heroes {

using namespace core::ConstShop;

void CmdShop::execute(core::NoticeEvent& event) {
  const base::Value body = event.body;
  const std::string_view type = body["type"].text();
  if (type == cmdTypeClose) return SetState(core::STATE_HOUSE);
  const auto proxy = GetProxy<ProxyShop>();
  const std::string id = body["id"].textOr("");
  // A notice that gives no number trades one piece.
  const int num = body["num"].intOr(1);
  if (type == cmdTypeBuy) proxy->BuyProp(id, num);
  if (type == cmdTypeSell) proxy->sellProp(id, num);
  if (type == cmdTypeGetNormalProps) proxy->getShopNormalProp();
  if (type == cmdTypeGetJifenProps) proxy->getShopJifenProp();
  if (type == cmdTypeGetChongzhiProps) proxy->getShopChongzhiProp();
}

}  // namespace heroes
