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
  Player() { program.game.init(); }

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
  base::Value Own(const std::string& path) {
    base::Value part;
    program.game.GetUsrData({path}, [&part](const base::Value&, const base::Value& values) {
      part = values[0];
    });
    return part;
  }
  // The first stage of the story, as the map asks for it.
  void Fight() {
    using base::Value;
    const Value upload = Value::Record({{"roleid", "role0"},
                                        {"propAddArr", Value::List()},
                                        {"gameType", 0},
                                        {"gr_id", "0"},
                                        {"in_id", "0"}});
    const Value local = Value::Record({{"gameId", "level1"}, {"gameType", 0}, {"msg", "第1关"}});
    program.game.facade.DispatchEvent(
        core::ModuleConfige::game, core::ConstGame::cmdGame,
        Value::Record({{"type", core::ConstGame::cmdStartGame},
                       {"request", Value::Record({{"upload", upload}, {"local", local}})}}));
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
  localserver::LocalServer server{{.data = folder.path("server"), .content = content}};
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
  ASSERT_TRUE(player.AwaitState(core::STATE_LOGIN));
  player.Await([] { return false; }, 30);
  player.driver.Tap({568, 372});
  ASSERT_TRUE(player.AwaitState(core::STATE_HOUSE));
  const double gold = player.Own("0.gameMoney").toNumber();
  player.Fight();
  ASSERT_TRUE(player.Await([&] {
    const auto stage = player.program.fights.currentGame();
    return stage && stage->initOk();
  }));
  player.Await([] { return false; }, 60);
  player.Save("fight");
  Beginner beginner(player.driver, player.program.fights.world);
  ASSERT_TRUE(player.Await([&] {
    beginner.Act();
    return player.program.fights.currentGame()->isOver();
  }, 30 * 240));
  EXPECT_TRUE(player.program.fights.currentGame()->win);
  // Taps hurry the result on, one part after the other.
  int taps = 0;
  ASSERT_TRUE(player.Await([&] {
    if (player.program.game.facade.curState() != core::STATE_GAME) return true;
    player.Await([] { return false; }, 45);
    player.Save("result" + std::to_string(taps));
    player.driver.Tap({900, 600});
    return ++taps > 20;
  }));
  EXPECT_EQ(player.program.game.facade.curState(), core::STATE_MAP);
  EXPECT_GT(player.Own("0.gameMoney").toNumber(), gold);
  EXPECT_EQ(player.Own("7.war.now_i").toInt(), 0);
  EXPECT_TRUE(player.Own("6.story.g0_i0").isRecord());
}

}  // namespace
