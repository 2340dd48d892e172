#include "heroes/bag/proxy_bag.h"

#include "protocol/request.h"

namespace heroes {

using base::Value;
using core::Request;

namespace {

Value Items(const std::string& id, int num) { return Value::Record({{"id", id}, {"num", num}}); }

}  // namespace

void ProxyBag::Send(Request request, const Value& body, const char* tip) {
  Ask(request, body, {}, {.tip = tip, .tipColour = 0});
}

void ProxyBag::openLockPropCell(int tab) {
  Send(Request::OEPN_BAG_CELL, Value::Record({{"optype", tab}}), "加载数据...");
}
void ProxyBag::sellProp(const std::string& id, int num) {
  Send(Request::SELL_NORMAL_PROP, Items(id, num), "出售道具...");
}
void ProxyBag::throwProp(const std::string& id, int num) {
  Send(Request::THROW_PROP, Items(id, num), "丢弃道具...");
}
void ProxyBag::useProp(const std::string& id, int num) {
  Send(Request::USE_PROP, Items(id, num), "使用道具...");
}

}  // namespace heroes
