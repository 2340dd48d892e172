/*
 * Completes a fight order from the player's ticket, the game tables, his VIP level and his local
 * settings. Fill first checks that the needed data is there, then builds the hero and the
 * defaults, lets ReadWishes lay the order's facts over them, and last cuts assists and revivals
 * down to what the player can pay for. That sequence matters: facts must come after the defaults
 * they replace and before the sums that use them. FillLook also serves the first fight, which does
 * not pass through Fill.
 */
#include <algorithm>

#include "common/base_fun.h"
#include "common/rules/activity_rules.h"
#include "core/ground.h"
#include "core/player/local_settings.h"
#include "core/player/player.h"
#include "core/server/configuration.h"
#include "core/tables.h"
#include "platform/app/application.h"
#include "platform/storage/files.h"
#include "stage/order/order.h"

namespace stage {

using base::Value;
using world::Fighter, world::FightOrder, world::StageBrief;
namespace record = protocol::record;

namespace {

// Returns the text for the first thing missing, or nothing when the checks pass. The hero is
// tested before his type and dress are looked up, since those lookups use his fields.
std::optional<std::string> Missing(const core::GameManager& game, const core::Hero& hero) {
  const auto text = [&](const char* key) { return game.configuration.text("game", key); };
  const core::Tables& tables = game.tables;
  for (const char* table : {"roleCon", "propsConFas", "propsCon", "pubinfo"}) {
    if (!tables[table].toBool()) return text("missData") + table;
  }
  if (!game.player.progress.ticket()["r0"].isRecord()) return text("missWarUsr");
  if (!hero) return text("missRoleUsr");
  if (!tables.hero(hero.type).isRecord()) return text("missRoleCon");
  if (hero.worn.id.empty()) return text("missDressUsr");
  if (!tables.dress(hero.worn.id).isRecord()) return text("missDressCon");
  return std::nullopt;
}

// His strength comes with the ticket.
Fighter FighterOf(const core::GameManager& game, const core::Hero& hero, const FightOrder& order) {
  const core::Player& player = game.player;
  const Value &r0 = player.progress.ticket()["r0"], &type = game.tables.hero(hero.type);
  const int vip = player.account.vip();
  const auto right = [&](const char* name) { return game.tables.ByVip(name, vip); };
  // The hero type's factor plus a bonus, where a fact in the order beats the VIP table. A type
  // factor of 1 with no fact and a VIP value of 0.5 gives 1.5.
  const auto pace = [&](const char* name) {
    return type[name].numberOr(1) + order.brief.facts[name].numberOr(right(name).numberOr(0));
  };
  // A fight class named by the asker wins over the one that belongs to the worn dress.
  const std::string& own = order.hero.url;
  return {.id = game.session.uid + "_0",
          .name = type["name"].textOr(""),
          .url = own.empty() ? game.tables.dress(hero.worn.id)["fightClass"].textOr("") : own,
          .headPic = "res/nomalRes/atlas/" + type["id"].toText() + ".png",
          .vip = vip,
          .attack = r0["atk"].toInt(),
          .defence = r0["def"].toInt(),
          .life = r0["life"].toNumber(),
          .crit = r0["crit"].toNumber(),
          .critFactor = right("critFactor").numberOr(1.2),
          .speed = type["speed"].numberOr(25),
          .jumps = r0["jumpSkill"].toInt() != 0,
          .chargeTime = r0["skillCodeTimeJj"].toNumber(),
          .character =
              "charMaster0Lv" + std::to_string(player.progress.data()["masterAi"]["lv"].toInt()),
          .special = {.time = r0["skillLastTimeWs"].toNumber(),
                      .frameRate = pace("wushuangFrameRateFactor"),
                      .globalFrameRate = pace("wushuangGlobalFrameRateFactor"),
                      .speed = type["wushuangSpeedFactor"].numberOr(1),
                      .attack = right("wushuangValueAttackFactor").numberOr(1),
                      .defence = right("wushuangValueDefenceFactor").numberOr(1)}};
}

// ---- What his VIP level adds, and what can be paid for

struct Purse {
  int items = 0;
  std::int64_t money = 0, price = 0;  // price 0: money pays nothing

  // `cost`: a row of "pubinfo", {prop, userMoney}.
  Purse(const core::GameManager& game, const Value& cost) {
    // Without a cost row the purse stays at zero, so neither items nor money can pay.
    if (!cost.isRecord()) return;
    const std::string id = cost["prop"].toText();
    items = game.player.items.Count(id);
    const Value& item = game.tables.item(id);
    // Items already owned still count here; it is just the money that is left at zero.
    if (!item.isRecord() || !cost["userMoney"].toBool()) return;
    money = game.player.Owns(protocol::MoneyOf(item["buyMoney"].toInt()));
    price = item["buyPrice"].toInt();
  }
};

// Lowers the limit to what is free, owned or affordable. With most 5, free 2, one item, money 100
// and price 60, one more can be bought: most becomes 4 and items 1.
void AllowAssists(world::Assists& assists, const Purse& purse) {
  // Copied first, because items is worked out from the original limit after assists.most has been
  // overwritten.
  const int most = assists.most, free = assists.free;
  const std::int64_t bought = purse.price > 0 ? purse.money / purse.price : 0;
  assists.most = int(std::min<std::int64_t>(most, free + purse.items + bought));
  assists.items = std::clamp(most - free, 0, purse.items);
  assists.price = int(purse.price);
}

// -1 stands for any number, on both sides.
int MostRevivals(int ofStage, const Value& ofVip) {
  // Stands for no limit; AllowRevivals then stops when the purse runs out.
  constexpr int kAny = 9'999'999;
  if (ofStage == -1 || ofVip.toInt() == -1) return kAny;
  return std::max(ofStage, 0) + ofVip.toInt();
}

// Pays for revivals one by one from its own copy of the purse and leaves the affordable number in
// revival.times. With a limit of 4, a cost of 1 each, one item, money 25 and price 10, the item
// pays once and money twice, so times is 3.
void AllowRevivals(world::Revival& revival, int most, Purse purse) {
  for (revival.times = 0; revival.times < most; ++revival.times) {
    // At least 1, so that a zero cost cannot keep the loop running up to the no-limit number.
    const int cost = std::max(1, common::EntryByLevel(revival.costs, revival.times).toInt());
    // One revival is paid wholly in items or wholly in money: with one item left and a cost of 2,
    // money must cover both.
    if (purse.items >= cost) {
      purse.items -= cost;
    } else if (purse.price > 0 && purse.money >= cost * purse.price) {
      purse.money -= cost * purse.price;
    } else {
      return;
    }
  }
}

}  // namespace

std::string HeroKey(const core::Player& player) {
  return player.progress.ticket()["roleidArr"][0].textOr("");
}

// Returns a text when data is missing, with the order still untouched, or nothing on success.
std::optional<std::string> Fill(FightOrder& order, core::GameManager& game) {
  const core::Hero hero = game.player.heroes.Find(HeroKey(game.player));
  if (const auto missing = Missing(game, hero)) return missing;
  const core::Tables& tables = game.tables;
  const Value& limits = tables.pubinfo();
  StageBrief& brief = order.brief;
  // Replaces the whole hero; FighterOf carries over the url that the asker may have set.
  order.hero = FighterOf(game, hero, order);
  // Reads the level at each call, so the revival right, asked for after ReadWishes, follows a
  // vipLevel fact.
  const auto right = [&](const char* name) { return tables.ByVip(name, order.hero.vip); };
  brief.assists = {.most = right("yuanZhuMax").toInt(), .free = right("yuanZhuFree").toInt()};
  brief.factors = {right("skillAckFactor").numberOr(1), right("yuanZhuAckFactor").numberOr(1),
                   right("wuShuangAckFactor").numberOr(1)};
  FillLook(order, game, limits);
  // May replace the assist limits set above, so it has to run before AllowAssists uses them.
  ReadWishes(order);
  AllowAssists(brief.assists, {game, limits["yuanZhuCost"]});
  AllowRevivals(brief.revival, MostRevivals(brief.revival.times, right("relife")),
                {game, limits["relifeCost"]});
  const Value& upload = order.upload;
  if (upload["gameType"].toInt() == int(protocol::GameType::Story)) {
    brief.place = {upload["gr_id"].toInt(), upload["in_id"].toInt()};
  }
  // The world converts the first one in place.
  brief.rules = {tables["fightConfigNew"].Clone(), tables["bufferConfig"], tables["skillConfig"],
                 tables["monsterChar"]};
  // Written after ReadWishes, which can set the gauge, and into the clone, so the shared table
  // keeps its own value.
  if (brief.rules.fight.isRecord()) brief.rules.fight.Set("wushuangMax", order.hero.special.gauge);
  return std::nullopt;
}

// Chapters count from 0 and files from 1: chapter 0 loads gamelevelicon1.atf.
base::Ref<platform::draw2d::Texture> ChapterName(const core::GameManager& game, int chapter) {
  const std::string file =
      "res/map/gamelevelicon/gamelevelicon" + std::to_string(chapter + 1) + ".atf";
  return platform::draw2d::Texture::Load(game.ground.app.time.workers, game.ground.files.Read(file),
                                         {}, {.file = file});
}

void FillLook(FightOrder& order, const core::GameManager& game, const Value& limits) {
  using Settings = core::LocalSettings;
  const auto setting = [&](std::string_view name) { return game.settings.ReadGameCfg(name); };
  const auto length = [](double share) { return common::recalculateRatioVal(share); };
  const Fighter& hero = order.hero;
  world::Look& look = order.brief.look;
  look.buttons = setting(Settings::GAME_CFG_BTN);
  look.comments = setting(Settings::GAME_CFG_MSG);
  look.floatingStick = setting(Settings::GAME_CFG_CTL) != 0;
  // The bar shows life above a base, as a share of the top. With the fallbacks, a life of 1160
  // gives (1160 - 160) / 2000 = 0.5 before length converts it.
  look.lifeBar = length((hero.life - limits["intPropertyCfg"]["life"].numberOr(160)) /
                        limits["topLife"].numberOr(2000));
  const double special = hero.special.time;
  look.specialBar = special > 0 ? length(special / limits["maxWsTime"].numberOr(20)) : 0;
  const std::string name = game.player.profile.name();
  const std::string usual = game.configuration.text("map", "tempNickName");
  order.brief.playerName = !name.empty() ? name : !usual.empty() ? usual : game.session.uid;
}

}  // namespace stage
