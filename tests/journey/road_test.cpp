// The road of a new player, by hand: title, hub, map, a fight, the reward at home.
#include <gtest/gtest.h>

#include <chrono>
#include <fstream>
#include <thread>

#include "localserver/local_server.h"
#include "platform/app/driver.h"
#include "platform/draw2d/texture/picture.h"
#include "core/names.h"
#include "program.h"
#include "tests/journey/beginner.h"
#include "tests/support/temporary.h"

namespace {

class Player {
 public:
  // By the hand leads him the tutorial, unless he knows the way.
  explicit Player(std::string record = R"({"0":{"guideRemember":{"first":1}}})",
                  platform::app::Size screen = {1136, 640})
      : record(std::move(record)), driver(screen) {
    program.game.init();
  }

  // Lets the game run, as a server on this device needs real time; true when it came about.
  bool Await(const std::function<bool()>& there, int frames = 900) {
    for (int i = 0; i < frames && !there(); ++i) {
      driver.Step();
      driver.time.workers.Settle();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return there();
  }
  bool AwaitState(int state) {
    return Await([&] { return program.game.facade.curState() == state && !program.game.facade.hasBase(); });
  }
  // From the title to the hub.
  bool Begin() {
    if (!AwaitState(core::STATE_LOGIN)) return false;
    Await([] { return false; }, 30);
    driver.Tap({568, 372});
    return AwaitState(core::STATE_HOUSE);
  }
  base::Value Own(const std::string& path) {
    base::Value part;
    program.game.GetUsrData({path}, [&part](const base::Value&, const base::Value& values) {
      part = values[0];
    });
    return part;
  }
  // A stage of the story, as the map asks for it; true when the fight has begun.
  bool Fight(int stage = 0) {
    using base::Value;
    constexpr int kOfAChapter = 3;
    const std::string level = "level" + std::to_string(stage + 1);
    const Value upload = Value::Record({{"roleid", "role0"},
                                        {"propAddArr", Value::List()},
                                        {"gameType", 0},
                                        {"gr_id", std::to_string(stage / kOfAChapter)},
                                        {"in_id", std::to_string(stage % kOfAChapter)}});
    const Value local = Value::Record({{"gameId", level}, {"gameType", 0}, {"msg", level}});
    program.game.facade.DispatchEvent(
        core::ModuleConfige::game, core::ConstGame::cmdGame,
        Value::Record({{"type", core::ConstGame::cmdStartGame},
                       {"request", Value::Record({{"upload", upload}, {"local", local}})}}));
    return Await([this] {
      const auto running = program.fights.currentGame();
      return running && running->initOk();
    });
  }
  // True when a beginner wins. His fight needs no server, so nothing waits.
  bool Play() {
    Beginner beginner(driver, program.fights.world);
    const auto stage = program.fights.currentGame();
    for (int frames = 0; frames < 30 * 300 && !stage->isOver(); ++frames) {
      beginner.Act();
      driver.Step();
      driver.time.workers.Settle();
    }
    beginner.Rest();
    return stage->isOver() && stage->win;
  }
  // Taps hurry the result on, one part after the other.
  bool GoHome(int home = core::STATE_MAP) {
    constexpr int kMost = 20;
    for (int taps = 0; taps < kMost; ++taps) {
      const auto isHome = [&] { return program.game.facade.curState() == home; };
      if (Await(isHome, 45)) return true;  // a further tap would open a door there
      Save("result" + std::to_string(taps));
      driver.Tap({900, 600});
    }
    return false;
  }
  // What a player sees, for whoever looks into it.
  void Save(const std::string& name) {
    const char* folder = std::getenv("JOURNEY_PICTURES");
    if (!folder) return;
    platform::app::Pixels pixels = driver.Picture();
    const platform::draw2d::Bitmap bitmap(pixels.width, pixels.height, std::move(pixels.rgba));
    std::ofstream(std::string(folder) + "/" + name + ".png", std::ios::binary)
        << platform::draw2d::EncodePng(bitmap)->view();
  }

  Temporary folder;
  const std::string content = platform::storage::Files::UsualPlaces().application;
  const std::string record;
  localserver::LocalServer server{
      {.data = folder.path("server"), .content = content, .newcomer = record}};
  platform::app::Driver driver;
  Program program{driver.app,
                  {.places = {.application = content, .storage = folder.path("player")},
                   .sound = platform::media::Mixer::Output::Clock},
                  server.address()};
};

TEST(Road, OneTapLeadsFromTheTitleToTheHub) {
  Player player;
  ASSERT_TRUE(player.AwaitState(core::STATE_LOGIN));
  player.Await([] { return false; }, 60);
  player.Save("title");
  player.driver.Tap({568, 372});
  player.Await([&] { return player.program.shell.progressbar->pacent() > 40; });
  player.Save("loading");
  ASSERT_TRUE(player.AwaitState(core::STATE_HOUSE));
  EXPECT_TRUE(player.program.game.session.isLogin);
  player.Await([] { return false; }, 30);
  player.Save("hub");
}

TEST(Road, AFightIsWonAndItsRewardComesHome) {
  Player player;
  ASSERT_TRUE(player.Begin());
  const double gold = player.Own("0.gameMoney").toNumber();
  ASSERT_TRUE(player.Fight());
  player.Await([] { return false; }, 60);
  player.Save("fight");
  EXPECT_TRUE(player.Play());
  ASSERT_TRUE(player.GoHome());
  EXPECT_GT(player.Own("0.gameMoney").toNumber(), gold);
  EXPECT_EQ(player.Own("7.war.now_i").toInt(), 0);
  EXPECT_TRUE(player.Own("6.story.g0_i0").isRecord());
}

// By fingers alone, and led by the tutorial: the card in the house, the stage on the map, its panel,
// and the fight begins. Then the way is his own.
TEST(Road, ThreeTapsLeadFromTheHubIntoTheFirstFight) {
  Player player("{}");
  ASSERT_TRUE(player.Begin());
  const auto pause = [&] { player.Await([] { return false; }, 90); };
  pause();
  player.Save("led0");
  player.driver.Tap({695, 440});
  ASSERT_TRUE(player.AwaitState(core::STATE_MAP));
  pause();
  player.Save("led1");
  player.driver.Tap({232, 478});
  pause();
  player.Save("led2");
  player.driver.Tap({730, 543});
  ASSERT_TRUE(player.Await([&] {
    const auto running = player.program.fights.currentGame();
    return running && running->initOk();
  }));
  player.Save("begun");
  EXPECT_TRUE(player.Play());
  ASSERT_TRUE(player.GoHome());
  pause();
  player.Save("next");
  EXPECT_FALSE(player.program.game.slots.guide.isGuide());
  EXPECT_EQ(player.Own("0.guideRemember.first").toInt(), 1);
  player.driver.Tap({564, 478});
  pause();
  player.Save("second");
  EXPECT_FALSE(player.driver.Find("Btn_war").empty());
}

// The veil takes every touch beside the place that it leaves free.
TEST(Road, TheTutorialPointsAtTheRightPlacesOnEveryScreen) {
  for (const platform::app::Size size : {platform::app::Size{1920, 1080}, {1024, 768}}) {
    Player player("{}", size);
    const auto pause = [&] { player.Await([] { return false; }, 90); };
    const auto tap = [&](const char* what) {
      const auto found = player.driver.Find(what);
      ASSERT_FALSE(found.empty()) << what;
      const auto& area = found.front().area;
      player.driver.Tap({area.x + area.width / 2, area.y + area.height / 2});
      pause();
    };
    const double sx = size.width / 1136, sy = size.height / 640;
    ASSERT_TRUE(player.AwaitState(core::STATE_LOGIN));
    pause();
    tap("快速开始1");
    ASSERT_TRUE(player.AwaitState(core::STATE_HOUSE)) << size.width;
    pause();
    player.Save("led0" + std::to_string(int(size.width)));
    player.driver.Tap({695 * sx, 400 * sy});
    ASSERT_TRUE(player.AwaitState(core::STATE_MAP)) << size.width;
    pause();
    player.Save("led1" + std::to_string(int(size.width)));
    tap("1-1");
    player.Save("led2" + std::to_string(int(size.width)));
    tap("Btn_war");
    EXPECT_TRUE(player.Await([&] { return player.program.fights.currentGame().get() != nullptr; }))
        << size.width;
  }
}

TEST(Road, AnOutfitIsWornInTheFight) {
  Player player(R"({"0":{"guideRemember":{"first":1}},
                    "1":{"roles":{"role0":{"dress":{"dress0":{"id":"fas2"}}}}}})");
  ASSERT_TRUE(player.Begin());
  ASSERT_TRUE(player.Fight());
  player.Await([] { return false; }, 60);
  player.Save("raincoat");
  EXPECT_TRUE(player.Play());
  ASSERT_TRUE(player.GoHome());
}

TEST(Road, TheBookLeadsToAPracticeFightAndBackToTheHub) {
  Player player;
  ASSERT_TRUE(player.Begin());
  player.Await([] { return false; }, 90);
  const double gold = player.Own("0.gameMoney").toNumber();
  player.driver.Tap({320, 520});
  ASSERT_TRUE(player.Await([&] {
    const auto running = player.program.fights.currentGame();
    return running && running->initOk();
  }));
  player.Play();
  ASSERT_TRUE(player.GoHome(core::STATE_HOUSE));
  EXPECT_EQ(player.Own("0.gameMoney").toNumber(), gold) << "it is only for practice";
  player.Await([] { return false; }, 90);
  player.Save("back");
}

// The first stages, with the levels and rewards that he brings home, and how each of them went.
TEST(Road, ABeginnerWinsEachOfTheFirstStagesByTheSecondTry) {
  Player player;
  ASSERT_TRUE(player.Begin());
  for (int stage = 0; stage < 6; ++stage) {
    int tries = 0;
    for (bool won = false; !won && tries < 4; ++tries) {
      ASSERT_TRUE(player.Fight(stage)) << stage;
      won = player.Play();
      const base::Value result = player.program.fights.GetFightResult();
      std::printf("stage %d, level %d: %s in %d s, life %g of %g, %d hits taken\n", stage + 1,
                  player.Own("1.roles.role0.level").toInt() + 1, won ? "won" : "lost",
                  result["time"].toInt() / 1000, result["masterLife"].toNumber(),
                  result["masterMaxLife"].toNumber(), result["hitedTimes"].toInt());
      ASSERT_TRUE(player.GoHome());
    }
    EXPECT_LE(tries, 2) << "stage " << stage + 1;
  }
}

}  // namespace
