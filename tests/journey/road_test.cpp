// The road of a new player, by hand: title, hub, map, a fight, the reward at home.
#include "tests/journey/players/road_player.h"

#include <gtest/gtest.h>

#include "base/codec/json.h"
#include "core/actions/back_key.h"
#include "core/states/state_records.h"
#include "hub/safe_house.h"
#include "tests/support/errors.h"
#include "tests/support/net/reply.h"

namespace {

// This test starts at the title and waits for each state itself, where the others let Begin()
// bring them to the hub. The quick start is the only thing tapped.
TEST(Road, OneTapLeadsFromTheTitleToTheHub) {
  RoadPlayer player;
  ASSERT_TRUE(player.AwaitState(core::STATE_LOGIN));
  player.Pause();
  player.Save("title");
  ASSERT_TRUE(player.Tap(RoadPlayer::kQuickStart));
  // Waits until the bar has passed 40, so that the picture shows loading under way. The outcome of
  // the wait isn't checked, as the state awaited below decides.
  player.Await([&] { return player.program.shell.progressbar->pacent() > 40; });
  player.Save("loading");
  ASSERT_TRUE(player.AwaitState(core::STATE_HOUSE));
  EXPECT_TRUE(player.program.game.session.isLogin);
  player.Pause(30);
  player.Save("hub");
}

TEST(Road, AFightIsWonAndItsRewardComesHome) {
  RoadPlayer player;
  ASSERT_TRUE(player.Begin());
  // The gold is read before the fight and compared afterwards, so the test holds whatever sum a
  // new player starts with.
  const double gold = player.Own("0.gameMoney").toNumber();
  ASSERT_TRUE(player.Fight());
  player.Pause();
  player.Save("fight");
  EXPECT_TRUE(player.Play());
  ASSERT_TRUE(player.GoHome());
  EXPECT_GT(player.Own("0.gameMoney").toNumber(), gold);
  EXPECT_EQ(player.Own("7.war.now_i").toInt(), 0);
  // The record of a stage appears with its fight: after a stage that couldn't be loaded, another
  // test expects this same record to be missing.
  EXPECT_TRUE(player.Own("6.story.g0_i0").isRecord());
}

// Of the monsters that a ticket brings, few have files of their own.
TEST(Road, AFightBeginsWhomeverItsTicketBrings) {
  RoadPlayer player;
  // The hook sees the replies to all requests and must leave the rest alone: only a request whose
  // form holds the pair type and 44444 gets other monsters.
  player.http->onReply = [](const auto& request, platform::net::Response& response) {
    const std::pair<std::string, std::string> ticket("type", "44444");
    if (std::ranges::find(request.form, ticket) == request.form.end()) return;
    ChangeReply(response, [](base::Value& reply) {
      base::Value(reply["returndata"]["combineObject"])
          .Set("monsters", base::ParseJson(R"({"guest": {"url": "res/world/role/grunt"}})"));
    });
  };
  ASSERT_TRUE(player.Begin());
  ASSERT_TRUE(player.Fight());
  EXPECT_FALSE(player.program.game.facade.hasBase());
  // Shows that the changed ticket was really used. Without this the test would also pass with the
  // usual monsters, had the hook never matched.
  EXPECT_TRUE(player.program.fights.currentGame()->config()["monsters"].has("guest"));
}

TEST(Road, AFightWhoseSigningClassIsBrokenIsRewardedAndTheNextOneBegins) {
  RoadPlayer player(R"({"0":{"guideRemember":{"first":1}}})", {1136, 640},
                    {.signer = "class Sign {"});
  ASSERT_TRUE(player.Begin());
  const double gold = player.Own("0.gameMoney").toNumber();
  // Errors are collected from here on, after Begin(), so that the count below covers this fight
  // and the way home.
  const ReportedErrors errors;
  ASSERT_TRUE(player.Fight());
  const auto hero = player.program.fights.currentGame()->hero();
  // With so strong an attack the win doesn't hang on skill; what matters here is the reward after
  // it.
  hero->attack = hero->attackOrg = 1000;
  EXPECT_TRUE(player.Play());
  ASSERT_TRUE(player.GoHome());
  EXPECT_GT(player.Own("0.gameMoney").toNumber(), gold);
  // Counted before the second fight begins, so that whatever level2 reports doesn't enter into it.
  EXPECT_EQ(errors.texts.size(), 1);
  EXPECT_TRUE(player.Fight("level2"));
}

// The game says why, and the way home takes nothing and brings nothing.
TEST(Road, AStageWhoseOpponentCannotBeReadCostsNothing) {
  RoadPlayer player;
  ASSERT_TRUE(player.Begin());
  // The whole record is compared as text, so a change to any field in it is noticed, not only to
  // the gold.
  const auto owned = [&] { return *base::WriteJson(player.Own("0")); };
  const std::string before = owned();
  const ReportedErrors errors;
  // Overwritten after Begin() and before Fight(), so the hub opens as usual and it is the loading
  // of the stage that fails.
  player.program.ground.files.storage().Write("res/world/role/grunt/body.ad3", "no model");
  EXPECT_FALSE(player.Fight());
  player.Save("unreadable");
  const auto message = player.program.game.facade.GetStateItem<core::StateMsgBox>().msgItem;
  ASSERT_TRUE(message);
  EXPECT_EQ(message->info, player.program.game.configuration.text("map", "loadCfgFailed"));
  player.TapAnywhere();
  EXPECT_TRUE(player.AwaitState(core::STATE_MAP));
  EXPECT_EQ(errors.texts, std::vector<std::string>{"model: res/world/role/grunt: body.ad3: "
                                                   "不支持的模型格式，现在只支持3ds,md5,awd."});
  EXPECT_EQ(owned(), before);
  EXPECT_FALSE(player.Own("6.story.g0_i0").isRecord());
}

// By fingers alone, and led by the tutorial: the card in the house, the stage on the map, its
// panel, and the fight begins. Then the way is his own.
TEST(Road, ThreeTapsLeadFromTheHubIntoTheFirstFight) {
  // Empty data lacks guideRemember.first, which other tests set to 1, and so the tutorial leads
  // him. After the fight it must be remembered as 1.
  RoadPlayer player("{}");
  ASSERT_TRUE(player.Begin());
  const auto pause = [&] { player.Pause(90); };
  pause();
  player.Save("led0");
  ASSERT_TRUE(player.TapButton(kFrontCard));
  ASSERT_TRUE(player.AwaitState(core::STATE_MAP));
  pause();
  player.Save("led1");
  ASSERT_TRUE(player.Tap("1-1"));
  pause();
  player.Save("led2");
  ASSERT_TRUE(player.Tap("Btn_war"));
  ASSERT_TRUE(player.AwaitFight());
  player.Save("begun");
  EXPECT_TRUE(player.Play());
  ASSERT_TRUE(player.GoHome());
  pause();
  player.Save("next");
  EXPECT_FALSE(player.program.game.slots.guide.isShown());
  EXPECT_EQ(player.Own("0.guideRemember.first").toInt(), 1);
  ASSERT_TRUE(player.Tap("1-2"));
  pause();
  player.Save("second");
  // The second stage is opened but not fought: its button is looked for and not tapped.
  EXPECT_FALSE(player.driver.Find("Btn_war").empty());
}

// The veil takes every touch beside the place that it leaves free.
TEST(Road, TheTutorialPointsAtTheRightPlacesOnEveryScreen) {
  // One wide screen and one narrow one, with sides of about 1.78 and 1.33 to 1. Each gets a fresh
  // player, since the tutorial must start anew.
  for (const platform::app::Size size : {platform::app::Size{1920, 1080}, {1024, 768}}) {
    RoadPlayer player("{}", size);
    const auto save = [&](const char* name) {
      player.Pause(90);
      // The width keeps the pictures apart: led0 becomes led01920 and led01024.
      player.Save(name + std::to_string(int(size.width)));
    };
    ASSERT_TRUE(player.Begin()) << size.width;
    save("led0");
    ASSERT_TRUE(player.TapButton(kFrontCard));
    ASSERT_TRUE(player.AwaitState(core::STATE_MAP)) << size.width;
    save("led1");
    ASSERT_TRUE(player.Tap("1-1"));
    save("led2");
    // As the veil takes touches elsewhere, a tap that brings a fight proves that the free place
    // lies over the button.
    ASSERT_TRUE(player.Tap("Btn_war"));
    EXPECT_TRUE(player.Await([&] { return player.program.fights.currentGame().get() != nullptr; }))
        << size.width;
  }
}

// The assertions see to it that a fight in the outfit runs to its end and leads home; how it looks
// is left to the picture.
TEST(Road, AnOutfitIsWornInTheFight) {
  RoadPlayer player(R"({"0":{"guideRemember":{"first":1}},
                    "1":{"roles":{"role0":{"dress":{"dress0":{"id":"fas2"}}}}}})");
  ASSERT_TRUE(player.Begin());
  ASSERT_TRUE(player.Fight());
  player.Pause();
  player.Save("raincoat");
  EXPECT_TRUE(player.Play());
  ASSERT_TRUE(player.GoHome());
}

// Who is too weak for a stage is told so there, led to his hero, whoever stands in the hub, and
// back to the stage. Behind that lies its chapter, as before.
TEST(Road, AWeakHeroIsLedToWhereHeGrows) {
  RoadPlayer player(R"({"0":{"guideRemember":{"first":1}},"1":{"roles":{"role1":{"state":1}}},
                    "7":{"war":{"now_g":"1","now_i":"1"}}})");
  ASSERT_TRUE(player.Begin());
  player.Pause();
  player.program.game.SetState(core::STATE_MAP);
  ASSERT_TRUE(player.Tap("2-3") && player.Tap("role0"));
  // Twice the same way, once back by the close button and once by the back key. Both must end at
  // the stage's panel, or the second round finds no tip to tap.
  for (const bool byKey : {false, true}) {
    // Puts the other hero into the hub, while role0 was chosen for the stage. The screen that
    // opens must still be that of role0.
    hub::SafeHouse::Of(player.program.game)->ShowHero("role1");
    ASSERT_TRUE(player.Tap("roleTip")) << "he is still the chosen one";
    ASSERT_TRUE(player.Await([&] { return player.Shows("stronger"); }));
    player.Pause();
    player.Save("weak");
    ASSERT_TRUE(player.Tap("stronger") && player.AwaitState(core::STATE_ROLE));
    player.Pause();
    player.Save("stronger");
    EXPECT_TRUE(player.Shows("阿七 LV1"));
    byKey ? player.program.game.backKey.Exit(true) : void(player.Tap("close"));
    ASSERT_TRUE(player.AwaitState(core::STATE_MAP)) << byKey;
    ASSERT_TRUE(player.Await([&] { return player.Shows("最后一盏灯"); })) << byKey;
    player.Save("returned");
  }
  ASSERT_TRUE(player.Tap("close"));
  // Both are asked at once: the panel with its button has gone, and the chapter behind it is still
  // open.
  EXPECT_TRUE(player.Await([&] { return player.Shows("2-1") && !player.Shows("Btn_war"); }));
  player.Pause();
  player.Save("back");
}

// All stages, with the levels and rewards that he brings home, and how each of them went.
TEST(Road, ABeginnerWinsEachStageByTheSecondTry) {
  // One player goes through all stages, so what he gains in one helps him in the next.
  RoadPlayer player;
  ASSERT_TRUE(player.Begin());
  for (const RoadPlayer::Stage& stage : player.Story()) {
    int tries = 0;
    // The count goes up after the winning fight too, so it is the number of fights: a win at once
    // gives 1, a loss and then a win 2. A third or fourth try fails the test below, but lets the
    // later stages be played and printed.
    for (bool won = false; !won && tries < 4; ++tries) {
      ASSERT_TRUE(player.Fight(stage.level)) << stage.level;
      won = player.Play();
      const base::Value result = player.program.fights.GetFightResult();
      // The stored level counts from zero, so 0 is printed as level 1. The time is divided by 1000
      // to give seconds.
      std::printf("%s, hero of level %d: %s in %d s, life %g of %g, %d hits taken\n",
                  stage.level.c_str(),
                  player.Own("1.roles.role0.level").toInt() + 1, won ? "won" : "lost",
                  result["time"].toInt() / 1000, result["masterLife"].toNumber(),
                  result["masterMaxLife"].toNumber(), result["hitedTimes"].toInt());
      ASSERT_TRUE(player.GoHome());
    }
    EXPECT_LE(tries, 2) << stage.level;
  }
}

}  // namespace
