// What the device shows and sees, joined to the shell.
#include <gtest/gtest.h>

#include "core/states/state_records.h"
#include "tests/journey/players/road_player.h"
#include "tests/support/media/flash_video.h"

namespace {

TEST(Road, TheOpeningVideoIsSeenSkippedAndLeadsOn) {
  RoadPlayer player;
  ASSERT_TRUE(player.AwaitState(core::STATE_LOGIN));
  player.program.ground.files.storage().Write("opening.avi", FlashVideo().File()->view());
  int ends = 0;
  const auto open = [&] {
    using base::Value;
    // Counts the ends, whether the film ran out or was skipped, and goes back to the title, from
    // where open() can start it again.
    const auto ended = [&](auto) {
      ++ends;
      player.program.game.SetState(core::STATE_LOGIN);
      return Value();
    };
    player.program.game.SetState(core::STATE_OPENSHOW,
                                 Value::Record({{"url", "opening.avi"},
                                                {"passTime", 1},
                                                {"passSure", true},
                                                {"param", Value::List()},
                                                {"callBackFun", Value::FunctionOf(ended)}}));
  };
  open();
  EXPECT_TRUE(player.Await([&] { return ends == 1; })) << "its end";
  open();
  // A condition that is never true makes Await a plain wait of that length. The two taps after it
  // come too early and must do nothing; they must not count towards the skip later either.
  player.Await([] { return false; }, 15);
  player.Save("opening");
  for (int i = 0; i < 2; ++i) player.TapAnywhere();
  EXPECT_EQ(ends, 1) << "not in the first second";
  player.Await([] { return false; }, 20);
  // With passSure set the first tap that counts merely asks, and the second one ends the film.
  player.TapAnywhere();
  player.Save("opening_skip");
  EXPECT_EQ(ends, 1);
  player.TapAnywhere();
  EXPECT_EQ(ends, 2);
}

TEST(Road, ThePlayersHeadIsAPhoto) {
  RoadPlayer player;
  ASSERT_TRUE(player.Begin());
  player.program.game.facade.GetStateItem<core::StateSet>().type = 1;
  player.program.game.SetState(core::STATE_GAMESET);
  for (const char* what : {"kuang_head", "kuang_shoot", "CameraRedBack"}) {
    // The shutter is pressed after a wait, so that the camera has a picture to take and to show in
    // the saved image.
    if (what == std::string_view("CameraRedBack")) {
      player.Await([] { return false; }, 100);
      player.Save("camera");
    }
    ASSERT_TRUE(player.Tap(what)) << what;
  }
  player.Await([] { return false; }, 20);
  player.Save("camera_photo");
  ASSERT_TRUE(player.Tap("save"));
  // The photo has arrived when the player's record says headType 1.
  EXPECT_TRUE(player.Await([&] { return player.Own("4.headType").toInt() == 1; }));
  EXPECT_FALSE(player.program.game.facade.hasBase());

  // Signed out in front of the camera, he finds the title.
  ASSERT_TRUE(player.Tap("kuang_shoot") &&
              player.Await([&] { return player.Shows("CameraQuit"); }));
  player.program.game.RestartGame();
  ASSERT_TRUE(player.AwaitState(core::STATE_LOGIN));
  EXPECT_FALSE(player.Shows("CameraQuit"));
  ASSERT_TRUE(player.Begin());

  // With no camera on the device the same two taps must lead to a message with the configured
  // text.
  player.cameras->cameras.clear();
  player.program.game.SetState(core::STATE_GAMESET);
  ASSERT_TRUE(player.Tap("kuang_head"));
  ASSERT_TRUE(player.Tap("kuang_shoot"));
  const auto box = player.program.game.facade.GetStateItem<core::StateMsgBox>().msgItem;
  ASSERT_TRUE(box);
  EXPECT_EQ(box->info, player.program.game.configuration.text("gameSet", "nonsupport"));
}

}  // namespace
