#include "heroes/role/proxy_role.h"

#include "core/states/state_records.h"
#include "protocol/request.h"

namespace heroes {

using base::Value;
using core::Manner, core::Request;

void ProxyRole::Send(Request request, const Value& form, const char* busy, std::string lost,
                     Manner::Speaks speaks, const Answer& answer) {
  game.Ask(request, form, answer, {.busy = busy, .clear = true, .lost = lost, .speaks = speaks});
}

// The server shows how it is learnt.
void ProxyRole::OpenWuShuang() {
  const Value activity = Value::Record({{"atype", "s2"}, {"cfg", "cfg"}});
  ShowCallCbUI("activity",
               Value::Record({{"cbType", int(Request::ACTIVITY_PANEL)}, {"param", activity}}));
}

void ProxyRole::SkillLvUp(const std::string& hero, const std::string& skill) {
  Send(Request::SKILL_LV_UP,
       Value::Record({{"roleid", hero}, {"type", skill}, {"dress", "dress0"}}), "加载数据...",
       text("skillUpNetFail"));
}

void ProxyRole::OpenJumpSkill(const std::string& hero) {
  Send(Request::OPEN_JUMP_SKILL, Value::Record({{"roleid", hero}}), "正在开启...",
       text("skillUpNetFail"));
}

// The tutorial says itself what has happened.
void ProxyRole::BuyCloth(const std::string& id, int num) {
  const bool isTaught =
      curState() == core::STATE_ROLE && GetStateItem<core::StateRole>().guideCfg["list"].isRecord();
  const auto bought = [this](const core::Reply& reply) {
    if (reply.done()) PlaySound("res/sound/bought.mp3");
  };
  Send(Request::CLOTH_BUY, Value::Record({{"id", id}, {"num", num}}), "加载数据...",
       text("buyClothesNetFail"), isTaught ? Manner::Refusals : Manner::Everything, {this, bought});
}

void ProxyRole::EquipCloth(const std::string& key, const std::string& hero, const std::string& type,
                           const base::Callback<>& worn) {
  // The clothing that he has put on stands in a good answer, if it has come the first time.
  const auto proven = [this, worn](const core::Reply& reply) {
    if (!reply.done()) return;
    const bool isOn = !reply.data.isRecord() || reply.data.has("useprop");
    isOn ? worn() : AddMsg(text("clothesWearFail"));
  };
  Send(Request::CLOTH_EQUIP, Value::Record({{"propsid", key}, {"roleid", hero}, {"equiid", type}}),
       "正在更换装备...", text("clothesWearFail"), Manner::Refusals, {this, proven});
}

void ProxyRole::ForgeCloth(const std::string& hero, const std::string& worn,
                           const std::string& wardrobe) {
  Value body = Value::Record({{"roleid", hero}});
  wardrobe.empty() ? body.Set("dress", worn) : body.Set("propsid", wardrobe);
  Send(Request::CLOTH_FORGE, body, "强化装备...", text("forgeFail"));
}

void ProxyRole::getFixProperty(const std::string& hero, const std::string& worn) {
  Send(Request::CLOTH_GETFIXPROPERTY, Value::Record({{"roleid", hero}, {"dress", worn}}),
       "获取数据...", text("fixPropertyFail"), Manner::Nothing);
}

void ProxyRole::upSkillLevel(const std::string& hero, const std::string& skill) {
  Send(Request::SKILL_LEVEL, Value::Record({{"roleid", hero}, {"ski", skill}}), "升级技能...",
       text("skillUpFail"));
}

}  // namespace heroes
