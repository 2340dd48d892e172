// fixture.h
// The whole game with its map and a server inside the test. In place of hub and fight stand screens
// that only note what they are told.
//
//   MapTest: ASSERT_TRUE(Enter());  Tap("1-1");  Tap("Btn_war");  EXPECT_EQ(fights.size(), 1);
#pragma once

#include <gtest/gtest.h>

#include "core/actions/back_key.h"
#include "core/module_parts.h"
#include "core/names.h"
#include "core/patterns/base_ui.h"
#include "map/map_room.h"
#include "tests/support/errors.h"
#include "tests/support/whole_game.h"
#include "tests/support/winner.h"
#include "world/fight_order.h"

struct MapTest : testing::Test, WholeGame {
  using Value = base::Value;
  using Place = platform::app::SurfacePoint;
  using Failure = localserver::LocalServer::Failure;

  struct Hub : core::BaseUi {
    using BaseUi::BaseUi;
  };
  explicit MapTest(localserver::LocalServer::Options options = {})
      : WholeGame(std::move(options)) {
    game.Module(core::ModuleConfige::safehouse).Ui<Hub>();
    room.startFight = [this](world::FightOrder order) { fights.push_back(std::move(order)); };
  }

  // From the title to the first chapter.
  bool Enter() {
    return SignIn() && OpenMap();
  }
  bool OpenMap(std::string_view stage = "1-1") {
    game.SetState(core::STATE_MAP);
    return Await(stage);
  }
  // Until this shows, and all tweens have ended.
  bool Await(std::string_view nameOrText) {
    return UntilStill([&] { return Shows(nameOrText); });
  }
  template <class Done>
  bool UntilStill(Done done) {
    if (!Until(done, 0.5)) return false;
    Step(20);
    return true;
  }
  bool TapStage(std::string_view label) { return Tap(label) && Await("Btn_war"); }
  void CloseStage() {
    driver.Tap(where.Front("close").value());
    Step(20);
  }
  bool isHome() { return game.facade.curState() == core::STATE_HOUSE; }
  // Its middle lies on the screen.
  bool InSight(std::string_view label) const {
    const auto found = driver.Find(label);
    return !found.empty() && found.front().area.x > 0 &&
           found.front().area.x + found.front().area.width < driver.app.surface.size().width;
  }
  void Swipe(Place from, Place to) {
    constexpr int kSteps = 10;
    driver.Press(from);
    for (int i = 1; i <= kSteps; ++i) {
      const double share = double(i) / kSteps;
      driver.Move({from.x + (to.x - from.x) * share, from.y + (to.y - from.y) * share});
      Step();
    }
    driver.Release(to);
    Step(40);
  }
  // Reads the message and closes it.
  std::string Read() {
    Until([this] { return !message().empty(); }, 1);
    const std::string text = message();
    for (int i = 0; i < 5 && !message().empty(); ++i) {
      Step(20);
      game.backKey.Exit(true);
      Step(20);
    }
    return text;
  }
  std::string text(std::string_view key) { return game.configuration.text("map", key); }

  core::StateMap& record() { return game.facade.GetStateItem<core::StateMap>(); }

  std::vector<world::FightOrder> fights;
  map::MapRoom room{shell};
};

// Somebody who has won the first chapter, but for its last stage with an S.
struct WinnerTest : MapTest {
  explicit WinnerTest(const ChapterWon& won = ChapterWon("2"))
      : MapTest({.newcomer = R"({"0":{"guideRemember":{"first":1}},"4":{"nickName":"5aSc"},
          "6":{"story":{"s0":9000,)" + won.story + R"(}},"7":{"war":{)" + won.war + "}}}"}) {}

  // He is at the second chapter.
  bool GoBack() { return OpenMap("2-1") && Tap("pageLeft") && UntilStill([this] { return InSight("1-1"); }); }
};
