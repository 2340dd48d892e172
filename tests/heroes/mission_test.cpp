// Daily missions, as they are played from the hub.
#include "heroes/missions/mission_row.h"
#include "tests/heroes/heroes_game.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"

namespace {

// Somebody who has eaten today, and won two of three fights. Nobody sleeps.
constexpr const char* kBusy = R"({"0":{"guideRemember":{"first":1}},"7":{"war":{"now_i":"0"}},
    "1":{"roles":{"role1":{"state":1}}},
    "4":{"todayMiss":{"miss1":{"times":2,"time":"2026-01-05"},
                      "miss4":{"times":1,"time":"2026-01-05"}}}})";
constexpr std::int64_t kNoon = 1'767'614'400'000;  // of that day

TEST(Missions, PayAndLeadToTheirScreens) {
  HeroesGame test({.epochMs = [] { return kNoon; }, .newcomer = kBusy});
  ASSERT_TRUE(test.ComeHome());
  test.Step(40);
  test.Save("hub_task");
  ASSERT_TRUE(test.Open(SfConfig::TASK_BTN, core::STATE_DAYMISSION));
  test.Save("missions");
  ASSERT_TRUE(test.Shows("2/3"));
  // What is done stands first.
  const int gold = test.Gold();
  const auto button = test.where.Cell(0).value();
  test.TapAt({button.x - 250, button.y});  // beside it
  test.TapCell(0);
  ASSERT_TRUE(test.Until([&] { return test.Gold() == gold + 80; }, 0.2));
  test.Step(5);
  test.Save("mission_taken");
  EXPECT_TRUE(test.Shows("1/3")) << "a reward counts for another mission";
  test.Step(15);  // a list that has just moved waits
  test.TapCell(0);
  EXPECT_TRUE(test.Until([&] { return test.game.facade.curState() == core::STATE_MAP; }, 0.2));
}

TEST(Missions, ShowWhatEachRewardIs) {
  HeroesGame test;
  ASSERT_TRUE(test.ComeHome());
  const auto nodesOf = [&](const char* reward) {
    const auto row = base::MakeRef<heroes::MissionRow>(test.maker);
    row->Show(base::Value::Record({{"reward", base::Value::Record({{reward, 2}})}}), true, {});
    int nodes = 0;
    const auto count = [&](const auto& self, const platform::draw2d::Node& node) -> void {
      ++nodes;
      const auto* container = dynamic_cast<const platform::draw2d::Container*>(&node);
      for (int i = 0; container && i < int(container->count()); ++i) self(self, *container->at(i));
    };
    count(count, *row);
    return nodes;
  };
  const int bare = nodesOf("unknown");  // an empty frame with a number
  for (const char* reward : {"gameMoney", "userMoney", "tl", "foods", "prop1"}) {
    EXPECT_GT(nodesOf(reward), bare) << reward;
  }
  EXPECT_TRUE(test.maker.fun.GetTexture("CIcon_food"));
}

// Somebody new goes where a mission sends him, does it there and has his reward.
TEST(Missions, AreDoneOnTheWay) {
  HeroesGame test;
  ASSERT_TRUE(test.ComeHome());
  ASSERT_TRUE(test.Open(SfConfig::TASK_BTN, core::STATE_DAYMISSION));
  test.TapCell(2);  // the third: a good meal
  ASSERT_TRUE(test.Until([&] { return test.game.facade.curState() == core::STAGE_BAG; }, 0.1));
  test.Step(30);
  test.TapCell(0);
  test.Step(20);
  ASSERT_TRUE(test.Tap("button_0"));
  ASSERT_TRUE(test.Until([&] { return !test.message().empty(); }, 0.2));
  EXPECT_EQ(test.Read(), "体力加30。");
  test.Tap("close");
  ASSERT_TRUE(test.Until([&] { return test.game.facade.curState() == core::STATE_HOUSE; }, 0.1));
  test.Step(10);
  ASSERT_TRUE(test.Open(SfConfig::TASK_BTN, core::STATE_DAYMISSION));
  test.TapCell(0);
  EXPECT_TRUE(test.Until([&] { return test.Gold() == 5080; }, 0.2));
}

TEST(Missions, LeadToSomebodyWhoIsAwake) {
  HeroesGame test;
  ASSERT_TRUE(test.ComeHome());
  test.Step(40);
  test.SwipeHero();
  ASSERT_TRUE(
      test.Until([&] { return test.house().RoleStateObject()["state"].toInt() == 0; }, 0.1));
  test.Step(60);
  ASSERT_TRUE(test.Open(SfConfig::TASK_BTN, core::STATE_DAYMISSION));
  test.TapCell(1);  // the second: his clothes are to be forged
  ASSERT_TRUE(test.Until([&] { return test.Shows("btn_improve"); }, 0.2)) << test.message();
  test.Step(40);
  test.Save("mission_role");
  EXPECT_TRUE(test.Shows("阿七 LV1"));
  EXPECT_TRUE(test.Stands());
}

// All else is paid. The lantern opens where she stands, so the hub turns to her.
TEST(Missions, LeadToTheSleeper) {
  std::string paid;
  for (const char* index : {"1", "2", "4", "5", "6"}) {
    paid += (paid.empty() ? "" : ",") + ("\"miss" + std::string(index)) +
            R"(":{"rewardTime":"2026-01-05"})";
  }
  HeroesGame test(
      {.epochMs = [] { return kNoon; },
       .newcomer = R"({"0":{"guideRemember":{"first":1}},"4":{"todayMiss":{)" + paid + "}}}"});
  ASSERT_TRUE(test.ComeHome());
  test.Step(40);
  ASSERT_TRUE(test.Open(SfConfig::TASK_BTN, core::STATE_DAYMISSION));
  test.Save("mission_sleeper");
  test.TapCell(0);
  ASSERT_TRUE(test.Until([&] { return test.Shows("Btn_awake"); }, 0.2)) << test.message();
  test.Step(40);
  test.Save("mission_lantern");
  EXPECT_EQ(test.house().RoleStateObject()["roleId"].text(), "role1");
}

}  // namespace
