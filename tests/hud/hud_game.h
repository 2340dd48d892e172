// hud_game.h
// A fight as it is played, with its HUD, in the hands of a player who is signed in.
//
//   HudGame test;
//   ASSERT_TRUE(test.Enter("level1"));
//   test.Tap("pause");
#pragma once

#include "device/device.h"
#include "hud/hud.h"
#include "stage/order/order.h"
#include "tests/support/whole_game.h"
#include "world/objects/master.h"

struct HudGame : WholeGame {
  HudGame() {
    fights.desk.ask = [this](int type, const base::Value&, base::Callback<bool>) {
      asked.push_back(type);
    };
  }
  ~HudGame() { fights.world.Empty(); }

  // True when the fight has begun. `more`: what its request tells by name.
  bool Enter(const std::string& level, const base::Value& more = {}) {
    Begin(level, more);
    return Begins();
  }
  bool Begins() {
    return Until([this] { return !result.empty(); }) && result == "enter";
  }
  void Begin(const std::string& level, const base::Value& more = {}) {
    world::FightOrder order{.level = level,
                            .type = protocol::GameType::Practice,
                            .hero = {.id = "guest_0",
                                     .url = "hero0",
                                     .headPic = "res/nomalRes/atlas/0.png",
                                     .attack = 24,
                                     .defence = 12,
                                     .life = 260,
                                     .jumps = true,
                                     .character = "charMaster0Lv0",
                                     .special = {.time = 10}},
                            .brief = {.wasHere = true, .playerName = "阿七"}};
    stage::ReadNames(more, order);
    Begin(order);
  }
  void Begin(const world::FightOrder& order) {
    result.clear();
    fights.EnterGameLevel(order, [this](const std::string& told) { result = told; });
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
