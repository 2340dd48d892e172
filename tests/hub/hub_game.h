// hub_game.h
// The game with its hub, as a player has it after signing in.
//
//   HubGame test;
//   ASSERT_TRUE(test.ComeHome());
//   test.TapButton(SfConfig::BAG_BTN);
#pragma once

#include <gtest/gtest.h>

#include "core/actions/back_key.h"
#include "core/names.h"
#include "device/device.h"
#include "hub/hub.h"
#include "hub/safe_house.h"
#include "platform/draw3d/model/animator.h"
#include "platform/draw3d/scene/mesh.h"
#include "tests/support/errors.h"
#include "tests/support/hub_button.h"
#include "tests/support/whole_game.h"

namespace SfConfig = hub::SfConfig;

struct HubGame : WholeGame {
  using WholeGame::WholeGame;
  using Mesh = platform::draw3d::Mesh;
  using Value = base::Value;
  using Place = platform::app::SurfacePoint;
  // For `Options::newcomer`: new players have one hero, the second one sleeps.
  static constexpr const char* kTwoHeroes =
      R"({"0":{"guideRemember":{"first":1}},"1":{"roles":{"role1":{"state":1}}}})";

  hub::Hub hub{shell};
  hub::SafeHouse& house() {
    return *game.facade.retrieveUi(core::ModuleConfige::safehouse)->ui.as<hub::SafeHouse>();
  }

  // A hero stands under the lamp.
  bool ComeHome() {
    return SignIn() && Until([this] { return Stands(); });
  }
  // Leaves the hub altogether and comes back, for one that is built anew.
  void Rebuild() {
    game.SetState(core::STATE_IDLE);
    Step(2);
    game.SetState(core::STATE_HOUSE);
    Step(60);
  }

  // Heroes are led by hand; what else is in the scene plays by itself.
  Mesh* Hero() const {
    for (const auto& node : ground.device.layers.view->scene->children()) {
      auto* mesh = dynamic_cast<Mesh*>(node.get());
      if (mesh && mesh->animator && !mesh->animator->automatic) return mesh;
    }
    return nullptr;
  }
  std::string Clip() const { return Hero() ? Hero()->animator->clip()->name : ""; }
  bool Stands() const { return Clip() == "stand" && Hero()->x == -30; }

  // Also of those that another screen covers, or that are not there any more: then it is their
  // place that is tapped.
  bool TapButton(std::string_view key) { return TapThere(HubButton(game, key)); }
  void TapHero() { TapButton(SfConfig::CLICK_AREA); }
  // To the next one.
  enum Way { kBack = 1, kOn = -1 };
  void SwipeHero(Way way = kOn) { SwipeOver(SfConfig::CLICK_AREA, way); }
  void SwipeCards() { SwipeOver(kFrontCard, kOn); }
  // Turns the ring until this card stands in front, and taps it.
  bool OpenCard(std::string_view key) {
    constexpr double kTurns = 40;
    for (int i = 0; i < 5; ++i) {
      const auto card = where.Is(key), front = HubButton(game, kFrontCard);
      if (!card || !front) return false;
      if (std::hypot(card->x - front->x, card->y - front->y) < kTurns) return TapButton(kFrontCard);
      const Place aside{front->x - 100, front->y};
      driver.Press(*front);
      driver.Move(aside);
      Step(10);  // a quick swipe taps, too
      driver.Release(aside);
      Step(40);
    }
    return false;
  }
  void Swipe(Place from, Place to) {
    driver.Press(from);
    driver.Move(to);
    driver.Release(to);
  }
  // Reads the message and closes it.
  std::string Read() {
    const std::string text = message();
    for (int i = 0; i < 5 && !message().empty(); ++i) {
      Step(20);
      game.backKey.Exit(true);
      Step(20);
    }
    return text;
  }

  // The server has changed something.
  void Update(std::initializer_list<Value> updates) {
    game.facade.DispatchEvent(core::ModuleConfige::shell, core::ConstShell::cmdData,
                              Value::Record({{"type", core::ConstShell::cmdDataTypeUpdata},
                                             {"uid", game.session.uid},
                                             {"updataArr", Value::List(updates)}}));
    Step(2);
  }

 private:
  void SwipeOver(std::string_view key, Way way) {
    const double half = 100 * way;
    const auto at = HubButton(game, key).value();
    Swipe({at.x - half, at.y}, {at.x + half, at.y});
  }
};
