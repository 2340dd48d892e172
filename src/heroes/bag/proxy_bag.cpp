#include "heroes/bag/proxy_bag.h"

#include "protocol/request.h"

namespace heroes {

using base::Value;
using core::Request;

namespace {

Value Items(const std::string& id, int num) { return Value::Record({{"id", id}, {"num", num}}); }

}  // namespace

void ProxyBag::openLockPropCell(int tab) {
  game.Ask(Request::OEPN_BAG_CELL, Value::Record({{"optype", tab}}), {},
           {.busy = "加载数据...", .clear = true});
}
void ProxyBag::sellProp(const std::string& id, int num) {
  game.Ask(Request::SELL_NORMAL_PROP, Items(id, num), {}, {.busy = "出售道具...", .clear = true});
}
void ProxyBag::throwProp(const std::string& id, int num) {
  game.Ask(Request::THROW_PROP, Items(id, num), {}, {.busy = "丢弃道具...", .clear = true});
}
void ProxyBag::useProp(const std::string& id, int num) {
  game.Ask(Request::USE_PROP, Items(id, num), {}, {.busy = "使用道具...", .clear = true});
}

}  // namespace heroes
