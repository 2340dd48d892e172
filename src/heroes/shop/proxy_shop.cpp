/*
 * Sends the shop's requests to the server. Each public method picks the request, its form and the
 * notice that tells of the answer, and Send adds the busy text and the module they share before
 * handing it all to game.Ask.
 */
#include "heroes/shop/proxy_shop.h"

#include "protocol/request.h"

namespace heroes {

using base::Value;
using core::Request;
using namespace core::ConstShop;

namespace {

Value Items(const std::string& id, int num) { return Value::Record({{"id", id}, {"num", num}}); }

}  // namespace

void ProxyShop::Send(Request request, const Value& form, core::Text notice, core::Text part,
                     const Answer& answer) {
  game.Ask(request, form, answer,
           {.busy = "加载数据...",
            .clear = true,
            .module = core::ModuleConfige::shop,
            .notice = notice,
            .part = part});
}

void ProxyShop::BuyProp(const std::string& id, int num) {
  const auto bought = [this](const core::Reply& reply) {
    // The sound waits for the answer and plays only if the purchase was done.
    if (reply.done()) PlaySound("res/sound/bought.mp3");
  };
  Send(Request::BUY_NORMAL_PROP, Items(id, num), buyNormalPropResult, "update", {this, bought});
}
void ProxyShop::sellProp(const std::string& id, int num) {
  // Selling names no notice and passes no callback, so the defaults of Send apply.
  Send(Request::SELL_NORMAL_PROP, Items(id, num));
}
void ProxyShop::getShopNormalProp(const Answer& answer) {
  // A caller can take the reply directly through `answer`, in addition to the notice.
  Send(Request::GET_NORMAL_PROP_FOR_SELL, Value::Record(), getShopNormalProps, "returndata",
       answer);
}
void ProxyShop::getShopJifenProp() {
  Send(Request::GET_JIFEN_PROP_FOR_SELL, Value::Record(), getShopJifenProps);
}
void ProxyShop::getShopChongzhiProp() {
  Send(Request::GET_CHONGZHI_PROP_FOR_SELL, Value::Record(), getShopChongzhiProps);
}

}  // namespace heroes
