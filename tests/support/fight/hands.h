// hands.h
// A hero on flat ground and the controls on his screen, which the test touches. The fight goes on
// by `Tick`; what is pressed is heard at once.
//
//   TestHands hands;
//   hands.Press("attack");
//   EXPECT_EQ(hands.hero->action(), "attack0");
#pragma once

#include "control/devices.h"
#include "device/device.h"
#include "tests/support/fight/world.h"
#include "tests/support/game.h"

// Gives a hero in a TestWorld a real input device and touches it through the game's driver. The
// constructor changes the fight settings, lays the hero's role down, adds him and then lets Take
// build the device. Touches and keys go into the app, the device hears them there, and the hero's
// actions show what came of it. Captions and asks that the device reports are gathered here for
// the test to compare.
struct TestHands : TestWorld {
  static constexpr char kBrawler[] = "GameUserInputDeviceFight2D";

  explicit TestHands(const char* name = kBrawler,
                     const world::FightOrder& order = {.hero = {.jumps = true}},
                     const base::Value& level = {}) {
    game.Start();
    // Works on a copy, so the settings that TestWorld made stay, apart from the four below.
    base::Value config = world.fight.fightConfig().Clone();
    config.Set("attackPeriod", 6);
    config.Set("skillBufferStartTime", 15);
    config.Set("skillWaitFrame", 10);
    config.Set("wushuangMax", 30);
    world.fight.SetFightConfig(config);
    // The role must be there before Add, which names it and ticks the world.
    MakeHero();
    hero = Add<world::Master>("hero", "master", {}, "hero");
    hero->speed = hero->maxSpeed = hero->maxSpeedOrg = 10;
    hero->skillBufferTime = 300;
    hero->skillBufferSpeed = 6;
    hero->yuanZhuFree = 1;
    Take(name, order, level);
  }
  // The world is part of the base and outlives this struct's own members. It is emptied while they
  // still exist, because the device's callbacks and layers lead to them.
  ~TestHands() { world.Empty(); }

  // Can be called again to give the same hero another device or stick mode. The callbacks hold
  // `this`, so the struct must stay where it is.
  void Take(const char* name, const world::FightOrder& order = {}, const base::Value& level = {},
            control::Joystick::Mode mode = control::Joystick::MODE_FIX) {
    // One blank picture stands for every name the device asks for, and texts come back as their
    // own keys, so no resources are needed.
    const auto picture =
        platform::draw2d::Texture::Make(base::MakeRef<platform::draw2d::Bitmap>(55, 55));
    hero->SetInput(control::MakeDevice(
        name,
        {.app = game.driver.app,
         .layers = game.ground.device.layers,
         .equipment = game.ground.device.equipment,
         .extensions = game.ground.extensions,
         .picture = [picture](std::string_view) { return picture; },
         .order = order,
         .level = level,
         .caption = [this](const std::string& text) { captions.push_back(text); },
         .GivePhpAsk = [this](int) { ++asks; },
         .text = [](std::string_view key) { return std::string(key); }},
        mode));
  }

  // A row of blows, and what the other buttons play. Each lasts 16 frames; a press that waits leads
  // to the next of the row at the seventh.
  void MakeHero() {
    std::string actions;
    // Frames count from 0, so "6" is the seventh and "15" the last of 16. With `next`, an attack
    // value above 0 at frame 6 leads on; otherwise frame 15 returns the hero to readySide.
    const auto blow = [&](const std::string& name, const std::string& next = "") {
      actions += R"(")" + name + R"(":{"frames":16,"breakoff_action_self":0,"at":{)";
      if (!next.empty()) {
        actions += R"("6":{"input_goto":[{"condition":[{"attri":"attack","op":">","value":0}],)";
        actions += R"("action":")" + next + R"("}]},)";
      }
      actions += R"("15":{"frame_trigger":[{"id":"playaction","target":"self","action":"readySide",
          "times":-1,"angle":"same"}]}}},)";
    };
    blow("attack0", "attack1");
    blow("attack1", "attack2");
    // These get no `next`, so the row ends with attack2 and a waiting press leads no further from
    // it.
    for (const char* name : {"attack2", "rush", "runRush", "back", "step", "K0", "K1"}) blow(name);
    // Each blow ends with a comma, so the text must go on with another record and close the braces
    // itself.
    Role("hero", "{" + actions + R"(
        "readySide":{"frames":4,"playerMove":1,"playerControlMove":true},
        "run":{"frames":4,"playerMove":1,"playerControlMove":true},
        "fastRun":{"frames":4,"playerMove":1,"playerControlMove":true},
        "gather":{"frames":4}, "hit":{"frames":6,"playerMove":1},
        "catch":{"frames":4,"catch":1,"at":{"1":{"attack_area":[
            {"x":0,"y":0,"z":-40,"width":90,"height":80,"depth":80}]}}},
        "throw":{"frames":4,"at":{"1":{"frame_trigger":[{"id":"playaction","target":"catchSlave",
            "throw":true,"action":"pickUpThrow","angle":"same","move":10,"moveAccele":0.2,
            "jump":20}]}}},
        "skating":{"frames":4,"playerMove":1}, "skated":{"frames":12},
        "catchReadySide":{"frames":4,"playerControlMove":true},
        "catchWalk":{"frames":4,"playerMove":1,"playerControlMove":true},
        "jump":{"frames":40,"playerMove":1,"breakoff_action_self":0}, "jump1":{"frames":3},
        "jump2":{"frames":40,"playerMove":1}, "parkourAttack":{"frames":6},
        "die":{"frames":3,"hurt":false}})");
  }

  // ---- The screen.
  template <class T = control::GameUserInputDevice>
  T& device() const {
    // Throws std::bad_cast when the hero's device is of another kind than the one asked for.
    return dynamic_cast<T&>(*hero->input());
  }
  // The middle of the first match: an area at x 10 with width 40 is touched at 30. A missing
  // button throws, so a misspelt name cannot pass as a touch on nothing.
  platform::app::SurfacePoint At(std::string_view button) const {
    const auto found = game.driver.Find(button);
    if (found.empty()) throw std::runtime_error("no button " + std::string(button));
    const auto& area = found.front().area;
    return {area.x + area.width / 2, area.y + area.height / 2};
  }
  void Press(std::string_view button, int finger = 1) { game.driver.Press(At(button), finger); }
  // Lifts the finger at the position the app's pointers report, not at the button that was
  // pressed.
  void Release(int finger = 1) { game.driver.Release(game.driver.app.pointers.position(), finger); }
  void Key(int code, bool down) {
    platform::app::KeyEvent event(code, down);
    game.driver.app.keys.Send(event);
  }

  TestGame game;
  base::Ref<world::Master> hero;
  std::vector<std::string> captions;
  int asks = 0;
};
