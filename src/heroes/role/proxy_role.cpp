#include "heroes/role/proxy_role.h"

namespace heroes {

using base::Value;
using core::Request;

void ProxyRole::Send(Request request, const Value& body, const char* tip) {
  Ask(request, body, {}, {.tip = tip, .tipColour = 0});
}

void ProxyRole::BuyCloth(const std::string& id, int num) {
  Send(Request::CLOTH_BUY, Value::Record({{"id", id}, {"num", num}}), "加载数据...");
}

void ProxyRole::EquipCloth(const std::string& key, const std::string& hero,
                           const std::string& type) {
  Send(Request::CLOTH_EQUIP, Value::Record({{"propsid", key}, {"roleid", hero}, {"equiid", type}}),
       "正在更换装备...");
}

void ProxyRole::ForgeCloth(const std::string& hero, const std::string& worn,
                           const std::string& wardrobe) {
  Value body = Value::Record({{"roleid", hero}});
  wardrobe.empty() ? body.Set("dress", worn) : body.Set("propsid", wardrobe);
  Send(Request::CLOTH_FORGE, body, "强化装备...");
}

void ProxyRole::getFixProperty(const std::string& hero, const std::string& worn) {
  Send(Request::CLOTH_GETFIXPROPERTY, Value::Record({{"roleid", hero}, {"dress", worn}}),
       "获取数据...");
}

void ProxyRole::upSkillLevel(const std::string& hero, const std::string& skill) {
  Send(Request::SKILL_LEVEL, Value::Record({{"roleid", hero}, {"ski", skill}}), "升级技能...");
}

}  // namespace heroes
