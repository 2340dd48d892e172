// The road of a new player, by hand: title, hub, map, a fight, the reward at home.
#include <gtest/gtest.h>

#include <chrono>
#include <fstream>
#include <thread>

#include "localserver/local_server.h"
#include "platform/app/driver.h"
#include "platform/draw2d/texture/picture.h"
#include "program.h"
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

}  // namespace
