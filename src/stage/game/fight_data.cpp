#include "stage/game/fight_data.h"

#include <algorithm>
#include <cmath>

#include "base/codec/codec.h"
#include "common/record_tree.h"
#include "common/rules/activity_rules.h"
#include "common/rules/hero_formulas.h"
#include "core/player/local_settings.h"
#include "core/server/configuration.h"
#include "protocol/constants.h"

namespace stage {

using base::Value;

const std::vector<std::string> FightSources::kRecord = {"0", "1.roles", "2.props",
                                                        "6", "7.war",   "4"};
const std::vector<std::string> FightSources::kTables = {
    "roleCon",        "propsConFas",  "propsCon",    "pubinfo",
    "fightConfigNew", "bufferConfig", "skillConfig", "monsterChar"};

bool FightSources::CanMiss(std::string_view name) {
  return std::find(kTables.begin() + 4, kTables.end(), name) != kTables.end();
}

const Value& FightSources::hero() const {
  return record["1.roles"][war()["roleidArr"][0].textOr("")];
}
const Value& FightSources::heroType() const {
  return tables["roleCon"]["role" + hero()["id"].toText()];
}

const char* FightSources::Missing() const {
  if (!war()["r0"].isRecord()) return "missWarUsr";
  if (!hero().isRecord()) return "missRoleUsr";
  if (!heroType().isRecord()) return "missRoleCon";
  const Value& dress = hero()["dress"]["dress0"];
  if (!dress.isRecord()) return "missDressUsr";
  return tables["propsConFas"][dress["id"].toText()].isRecord() ? nullptr : "missDressCon";
}

// ---- The hero

Value FighterOf(const FightSources& sources, const std::string& uid, const Value& local) {
  const Value &r0 = sources.war()["r0"], &hero = sources.hero(), &type = sources.heroType();
  const Value& dress = sources.tables["propsConFas"][hero["dress"]["dress0"]["id"].toText()];
  const Value& vip = sources.tables["pubinfo"]["vip"];
  const int vipLevel = sources.record["0"]["vipLevel"].toInt();
  Value fighter = Value::Record({
      {"id", uid + "_0"},
      {"name", type["name"]},
      {"url", local["fightClass"].toBool() ? local["fightClass"] : dress["fightClass"]},
      {"headPic", "res/nomalRes/atlas/" + type["id"].toText() + ".png"},
      {"life", r0["life"].toNumber()},
      {"maxLife", r0["life"].toNumber()},
      {"level", hero["level"].toNumber()},
      {"atk", r0["atk"].toNumber()},
      {"def", r0["def"].toNumber()},
      {"crit", r0["crit"].toNumber()},
      {"critFactor", common::EntryByLevel(vip["critFactor"], vipLevel).toNumber()},
      {"wushuangTime", r0["skillLastTimeWs"].toNumber()},
      {"skillBufferTime", r0["skillCodeTimeJj"].toNumber()},
      {"jump", r0["jumpSkill"].toInt()},
      {"vipLevel", vipLevel},
      {"wushuangFrameRateFactor", type["wushuangFrameRateFactor"].toNumber()},
      {"wushuangGlobalFrameRateFactor", type["wushuangGlobalFrameRateFactor"].toNumber()},
  });
  if (type["speed"].toBool()) fighter.Set("maxSpeed", type["speed"].toNumber());
  if (type["wushuangSpeedFactor"].toBool()) {
    fighter.Set("wushuangSpeedFactor", type["wushuangSpeedFactor"].toNumber());
  }
  return fighter;
}

Value FirstFighter(const core::Configuration& texts) {
  return Value::Record({{"id", 0},
                        {"name", texts.text("game", "firstHero", "石生")},
                        {"url", "fighterg21060"},
                        {"headPic", "res/nomalRes/atlas/9.png"},
                        {"life", 200},
                        {"maxLife", 200},
                        {"atk", 20},
                        {"def", 10},
                        {"crit", 5},
                        {"level", 0},
                        {"skillBufferTime", 10},
                        {"skillBufferSpeed", 0.1},
                        {"critFactor", 1.2},
                        {"jump", 1},
                        {"wushuangTime", 10},
                        {"wushuangFrameRateFactor", 1},
                        {"wushuangGlobalFrameRateFactor", 1}});
}

// ---- What can be paid during the fight, in items and then in money

namespace {

struct Purse {
  int items = 0, money = 0, price = 0;  // price 0: money pays nothing

  Purse(const FightSources& sources, const char* costKey) {
    const Value& cost = sources.tables["pubinfo"][costKey];
    if (!cost.isRecord()) return;
    const std::string id = cost["prop"].toText();
    items = common::GetPropsNum(id, sources.record["2.props"]);
    const Value& item = sources.tables["propsCon"][id];
    if (!item.isRecord() || !cost["userMoney"].toBool()) return;
    const char* kind = item["buyMoney"].toInt() != 0 ? "userMoney" : "gameMoney";
    money = sources.record["0"][kind].toInt();
    price = item["buyPrice"].toInt();
  }
};

void AllowAssists(Value data, const FightSources& sources) {
  if (!sources.record["2.props"].isContainer()) {
    data.Set("yuanZhuMax", 1);
    data.Set("yuanZhuFree", 1);
    return;
  }
  const Purse purse(sources, "yuanZhuCost");
  const int most = data["yuanZhuMax"].toInt(), free = data["yuanZhuFree"].toInt();
  const int bought = purse.price > 0 ? purse.money / purse.price : 0;
  int items = purse.items, money = bought, all = free + items + money;
  if (all >= most) {
    all = most;
    items = std::max(0, std::min(items, most - free));
    money = std::max(0, most - free - items);
  }
  data.Set("yuanZhuMax", all);
  data.Set("yuanZhuProp", items);
  data.Set("yuanZhuMoney", money);
  data.Set("yuanZhuPrice", purse.price);
}

int PayableRevivals(int most, const Value& costs, const FightSources& sources) {
  constexpr int kUnlimited = 9999999;
  if (most == -1) most = kUnlimited;
  Purse purse(sources, "relifeCost");
  int count = 0;
  for (; count < most; ++count) {
    const int cost = std::max(1, common::EntryByLevel(costs, count).toInt());
    if (purse.items >= cost) {
      purse.items -= cost;
    } else if (purse.price > 0 && purse.money >= cost * purse.price) {
      purse.money -= cost * purse.price;
    } else {
      break;
    }
  }
  return count;
}

std::string NickName(const FightSources& sources, const core::GameManager& game) {
  const std::string encoded = sources.record["4"]["nickName"].textOr("0");
  if (encoded != "0" && !encoded.empty()) return base::DecodeBase64(encoded);
  const std::string usual = game.configuration.text("map", "tempNickName");
  return usual.empty() ? game.session.uid : usual;
}

}  // namespace

// ---- The stage

Value StageDataOf(const FightSources& sources, core::GameManager& game, const Value& fighter,
                  const Value& upload, const Value& local) {
  constexpr const char* kVipKeys[] = {
      "yuanZhuMax",
      "yuanZhuFree",
      "skillAckFactor",
      "yuanZhuAckFactor",
      "wuShuangAckFactor",
      "wushuangFrameRateFactor",
      "wushuangGlobalFrameRateFactor",
      "wushuangValueAttackFactor",
      "wushuangValueDefenceFactor",
  };
  const Value &pubinfo = sources.tables["pubinfo"], &vip = pubinfo["vip"];
  const int vipLevel = sources.record["0"]["vipLevel"].toInt();
  const double topLife = pubinfo["topLife"].numberOr(2000);
  const double baseLife = pubinfo["intPropertyCfg"]["life"].numberOr(160);
  const double longest = pubinfo["maxWsTime"].numberOr(20);
  const double special = fighter["wushuangTime"].toNumber();

  Value data = Value::Record({
      {"gameMsg", game.settings.ReadGameCfg(core::LocalSettings::GAME_CFG_MSG)},
      {"gameCtl", game.settings.ReadGameCfg(core::LocalSettings::GAME_CFG_CTL)},
      {"gameBtn", game.settings.ReadGameCfg(core::LocalSettings::GAME_CFG_BTN)},
      {"pct", common::recalculateRatioVal((fighter["life"].toNumber() - baseLife) / topLife)},
      {"wspct", special > 0 ? common::recalculateRatioVal(special / longest) : 0},
      {"version", protocol::ver},
      {"masterChar",
       "charMaster0Lv" + std::to_string(sources.record["6"]["masterAi"]["lv"].toInt())},
      {"attackPeriod", 1},
      {"vipLevel", vipLevel},
      {"jump", fighter["jump"]},
      {"wushuangMax", 30},
  });
  int revivals = local["relife"].toInt();
  if (vip.isRecord()) {
    for (const char* key : kVipKeys) {
      const Value& value = common::EntryByLevel(vip[key], vipLevel);
      if (!value.isNothing()) data.Set(key, value);
    }
    if (revivals != -1) {
      const int more = common::EntryByLevel(vip["relife"], vipLevel).toInt();
      revivals = more == -1 ? -1 : std::max(revivals, 0) + more;
    }
  }
  for (const auto& [key, value] : local.entries()) {
    if (key != "relife") data.Set(key, value);
  }
  AllowAssists(data, sources);
  data.Set("relife", PayableRevivals(revivals, data["relifeCost"], sources));

  // The world converts its own copy in place.
  const Value& fight = sources.tables["fightConfigNew"];
  if (fight.isRecord()) data.Set("fightConfig", fight.Clone());
  constexpr std::pair<const char*, const char*> kTables[] = {{"bufferConfig", "bufferConfig"},
                                                             {"skillConfig", "skillConfig"},
                                                             {"monsterCharCfg", "monsterChar"}};
  for (const auto& [key, table] : kTables) {
    if (sources.tables[table].isRecord()) data.Set(key, sources.tables[table]);
  }
  const bool story = upload["gameType"].toInt() == 0;
  data.Set("sltGroup", story ? upload["gr_id"].toInt() : 999);
  data.Set("sltInstance", story ? upload["in_id"].toInt() : 999);
  data.Set("nickName", NickName(sources, game));
  for (const char* key : {"wushuangFrameRateFactor", "wushuangGlobalFrameRateFactor"}) {
    data.Set(key, fighter[key].toNumber() + data[key].toNumber());
  }
  if (fighter.has("wushuangSpeedFactor")) {
    data.Set("wushuangSpeedFactor", fighter["wushuangSpeedFactor"]);
  }
  return data;
}

void NoteStats(Value target, const FightSources& sources, bool after) {
  common::NoteStats(target, sources.hero(), sources.heroType(), after);
}

}  // namespace stage
