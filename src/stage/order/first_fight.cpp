// The tables that are here when it begins may be those of somebody who has played before: it reads
// none.
#include "core/server/configuration.h"
#include "protocol/constants.h"
#include "stage/order/order.h"

namespace stage {

using base::Value;

namespace {

// Fallback for the title in FirstFight, used when the configuration has no such text.
constexpr char kComing[] = "异维时空奇点接口测试……\n尝试连接 1-1……\n成功对接……";

}  // namespace

// Builds the order from fixed values, so no ticket, hero record or table is needed; texts,
// settings and the player's name still come from the game. With topLife at 800, a life of 200
// fills (200 - 160) / 800 = 0.05 of the bar, and a special time of 10 fills 10 / 20 = 0.5, each
// before conversion.
world::FightOrder FirstFight(core::GameManager& game) {
  const core::Configuration& texts = game.configuration;
  world::FightOrder order{
      .level = "gamelevel1-1",
      .hero = {.id = "0",
               .name = texts.text("game", "firstHero", "石生"),
               .url = "fighterg21060",
               .headPic = "res/nomalRes/atlas/9.png",
               .attack = 20,
               .defence = 10,
               .life = 200,
               .crit = 5,
               .jumps = true,
               .chargeSpeed = 0.1,
               .character = "charMaster0Lv0",
               .special = {.time = 10}},
      .brief = {.isFirstFight = true,
                .wasHere = false,
                .place = common::StagePlace(),
                .title = texts.text("shell", "firstFight", kComing),
                .assists = {.most = 1, .free = 1, .items = 0},
                .banner = {.name = ChapterName(game, 0),
                           .level = texts.text("shell", "firstFightName", "第1关")},
                .look = {.noRetreat = true, .noAutoFight = true}}};
  // So his life's bar is as long as it will be in the stages that follow.
  FillLook(order, game, Value::Record({{"topLife", 800}}));
  return order;
}

// A fixed result for a fight that is not scored. The six parts under calcPMKScore add up to
// nowScoce: 4780 + 1000 + 200 + 980 + 2000 + 1000 = 9960, so change them together.
Value FirstResult() {
  // Bound by position: the names must keep the order of the fields in kFirstReward.
  const auto& [gold, experience, souls] = protocol::kFirstReward;
  return Value::Record(
      {{"gameMoney", gold},
       {"gens", Value::Record(
                    {{"role0", Value::Record({{"exp", experience}, {"id", 0}, {"soul", souls}})}})},
       {"nowRate", 1},
       {"expre", "score-ctime*0.01+combo*50-hitTimes*100-deathTimes*1000-yhSkill*50"},
       {"nowScoce", 9960},
       {"calcPMKScore", Value::Record({{"guanScore", 4780},
                                       {"timeScore", 1000},
                                       {"comScore", 200},
                                       {"hitScore", 980},
                                       {"deathScore", 2000},
                                       {"yhScore", 1000}})}});
}

}  // namespace stage
