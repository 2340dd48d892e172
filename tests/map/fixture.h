// fixture.h
// The whole game with its map and a server inside the test. In place of hub and fight stand screens
// that only note what they are told.
//
//   MapTest: ASSERT_TRUE(Enter());  Tap("1-1");  Tap("Btn_war");  EXPECT_EQ(fight.requests.size(), 1);
#pragma once

#include <gtest/gtest.h>

#include "core/names.h"
#include "core/patterns/base_command.h"
#include "core/patterns/base_ui.h"
#include "map/map_room.h"
#include "tests/support/errors.h"
#include "tests/support/whole_game.h"

struct MapTest : testing::Test, WholeGame {
  using Value = base::Value;

  struct Hub : core::BaseUi {
    using BaseUi::BaseUi;
  };
  // Keeps the requests for fights.
  struct Fights : core::BaseCommand {
    Fights(core::GameManager& game, std::vector<Value>& requests)
        : BaseCommand(game), requests(requests) {}
    void execute(core::NoticeEvent& event) override {
      if (event.body["type"].text() == core::ConstGame::cmdStartGame) {
        requests.push_back(event.body["request"]);
      }
    }
    std::vector<Value>& requests;
  };

  explicit MapTest(localserver::LocalServer::Options options = {})
      : WholeGame(std::move(options)) {
    game.Module(core::ModuleConfige::safehouse).Ui<Hub>();
    game.Module(core::ModuleConfige::game).Command<Fights>(core::ConstGame::cmdGame, requests);
  }

  // From the title to the first chapter.
  bool Enter() {
    if (!SignIn()) return false;
    game.SetState(core::STATE_MAP);
    return UntilStill([this] { return Shows("1-1"); });
  }
  // And until all tweens have ended.
  template <class Done>
  bool UntilStill(Done done) {
    if (!Until(done, 0.5)) return false;
    Step(20);
    return true;
  }
  core::StateMap& record() { return game.facade.GetStateItem<core::StateMap>(); }
  Value Own(const std::string& path) {
    Value part;
    game.GetUsrData({path}, [&part](const Value&, const Value& values) { part = values[0]; });
    return part;
  }

  std::vector<Value> requests;
  map::MapRoom room{shell};
};
