// hud_game.h
// A fight as it is played, with its HUD, in the hands of a player who is signed in.
//
//   HudGame test;
//   ASSERT_TRUE(test.Enter("level1"));
//   test.Tap("pause");
#pragma once

#include "device/device.h"
#include "hud/hud.h"
#include "tests/support/whole_game.h"
#include "world/objects/master.h"

struct HudGame : WholeGame {
  HudGame() {
    fights.desk.ask = [this](int type, const base::Value&, base::Callback<bool>) {
      asked.push_back(type);
    };
  }
  ~HudGame() { fights.world.Empty(); }

  // True when the fight has begun.
  bool Enter(const std::string& level, const base::Value& more = {}) {
    Begin(level, more);
    return Until([this] { return !result.empty(); }) && result == "enter";
  }
  void Begin(const std::string& level, const base::Value& more = {}) {
    using base::Value;
    Value data = Value::Record({{"everIn", 1}, {"jump", 1}, {"attackPeriod", 1}, {"gameType", 10},
                                {"masterChar", "charMaster0Lv0"}});
    for (const auto& [key, value] : more.entries()) data.Set(key, value);
    result.clear();
    fights.EnterGameLevel(
        Value::Record({{"id", "guest_0"}, {"url", "hero0"}, {"atk", 24}, {"def", 12},
                       {"life", 260}, {"maxLife", 260}, {"wushuangTime", 10},
                       {"skillBufferTime", 10}, {"headPic", "res/nomalRes/atlas/0.png"}}),
        level, data, [this](const std::string& told) { result = told; });
  }
  world::Master& hero() { return *fights.currentGame()->hero(); }
  // What lies over the fight, dialogs apart.
  int CountOverlays() const {
    return ground.device.layers.stelvoContain->count() + ground.device.layers.stelvoStage->count();
  }

  stage::MainWorldFun fights{game, maker};
  hud::Hud hud{maker, fights};
  std::string result;
  std::vector<int> asked;  // of the server
};
