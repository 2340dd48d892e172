#include "heroes/shop/proxy_shop.h"

#include "core/names.h"
#include "protocol/request.h"

namespace heroes {

using base::Value;
using core::Request;
using namespace core::ConstShop;

namespace {

Value Items(const std::string& id, int num) { return Value::Record({{"id", id}, {"num", num}}); }

}  // namespace

void ProxyShop::Send(Request request, const Value& body, core::Text notice, const char* part) {
  const auto tell = [this, notice, part](const Value& reply) {
    if (!notice.empty()) DispatchEvent(core::ModuleConfige::shop, notice, reply[part]);
  };
  Ask(request, body, {this, tell}, {.tip = "加载数据...", .tipColour = 0});
}

void ProxyShop::BuyProp(const std::string& id, int num) {
  Send(Request::BUY_NORMAL_PROP, Items(id, num), buyNormalPropResult, "update");
}
void ProxyShop::sellProp(const std::string& id, int num) {
  Send(Request::SELL_NORMAL_PROP, Items(id, num));
}
void ProxyShop::getShopNormalProp() {
  Send(Request::GET_NORMAL_PROP_FOR_SELL, Value::Record(), getShopNormalProps);
}
void ProxyShop::getShopJifenProp() {
  Send(Request::GET_JIFEN_PROP_FOR_SELL, Value::Record(), getShopJifenProps);
}
void ProxyShop::getShopChongzhiProp() {
  Send(Request::GET_CHONGZHI_PROP_FOR_SELL, Value::Record(), getShopChongzhiProps);
}

}  // namespace heroes
