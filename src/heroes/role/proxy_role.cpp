#include "heroes/role/proxy_role.h"

#include "core/states/state_records.h"
#include "protocol/request.h"

namespace heroes {

using base::Value;
using core::Request;

namespace {

// "msg|…" and "msgex|…" speak to the player.
Value WithoutMessages(const Value& acts) {
  Value others = Value::List();
  for (const Value& act : acts.items()) {
    const std::string order = act.textOr("");
    const std::string_view verb = std::string_view(order).substr(0, order.find('|'));
    if (verb != "msg" && verb != "msgex") others.Push(act);
  }
  return others;
}

}  // namespace

void ProxyRole::Send(Request request, const Value& body, const Manner& manner) {
  const auto failed = [this, text = manner.failed] {
    if (!game.server.late()) AddMsg(text);
  };
  const auto answered = [this, failed, tells = manner.tells,
                         proof = manner.proof](const Value& reply) {
    if (!reply.isRecord()) return failed();
    if (game.server.late()) return;
    const std::string error = reply["msg"].text() == "ok" ? "" : reply["error"].textOr("");
    if (!error.empty()) return tells == Tells::Nothing ? void() : AddMsg(error);
    if (proof && !reply["returndata"].has(proof)) return failed();
    ReturnUpdata(reply["update"]);
    ReturnAct(tells == Tells::All ? reply["act"] : WithoutMessages(reply["act"]));
  };
  Call(request, body, {this, answered},
       {.tip = manner.tip, .tipColour = 0, .failed = {this, failed}});
}

void ProxyRole::SkillLvUp(const std::string& hero, const std::string& skill) {
  Send(Request::SKILL_LV_UP,
       Value::Record({{"roleid", hero}, {"type", skill}, {"dress", "dress0"}}),
       {.tip = "加载数据...", .failed = text("skillUpNetFail")});
}

void ProxyRole::OpenJumpSkill(const std::string& hero) {
  Send(Request::OPEN_JUMP_SKILL, Value::Record({{"roleid", hero}}),
       {.tip = "正在开启...", .failed = "开启跳跃技能失败"});
}

// The tutorial says itself what has happened.
void ProxyRole::BuyCloth(const std::string& id, int num) {
  const bool isTaught =
      curState() == core::STATE_ROLE && GetStateItem<core::StateRole>().guideCfg["list"].isRecord();
  Send(Request::CLOTH_BUY, Value::Record({{"id", id}, {"num", num}}),
       {.tip = "加载数据...",
        .failed = text("buyClothesNetFail"),
        .tells = isTaught ? Tells::Refusals : Tells::All});
}

void ProxyRole::EquipCloth(const std::string& key, const std::string& hero,
                           const std::string& type) {
  Send(Request::CLOTH_EQUIP, Value::Record({{"propsid", key}, {"roleid", hero}, {"equiid", type}}),
       {.tip = "正在更换装备...",
        .failed = text("clothesWearFail"),
        .tells = Tells::Refusals,
        .proof = "useprop"});
}

void ProxyRole::ForgeCloth(const std::string& hero, const std::string& worn,
                           const std::string& wardrobe) {
  Value body = Value::Record({{"roleid", hero}});
  wardrobe.empty() ? body.Set("dress", worn) : body.Set("propsid", wardrobe);
  Send(Request::CLOTH_FORGE, body, {.tip = "强化装备...", .failed = text("forgeFail")});
}

void ProxyRole::getFixProperty(const std::string& hero, const std::string& worn) {
  Send(Request::CLOTH_GETFIXPROPERTY, Value::Record({{"roleid", hero}, {"dress", worn}}),
       {.tip = "获取数据...", .failed = text("fixPropertyFail"), .tells = Tells::Nothing});
}

void ProxyRole::upSkillLevel(const std::string& hero, const std::string& skill) {
  Send(Request::SKILL_LEVEL, Value::Record({{"roleid", hero}, {"ski", skill}}),
       {.tip = "升级技能...", .failed = text("skillUpFail")});
}

}  // namespace heroes
