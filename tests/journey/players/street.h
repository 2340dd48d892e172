// street.h
// A fight of the built content without a server: a level, its opponents and a new player's hero.
//
//   Street street;
//   ASSERT_TRUE(street.Enter("level1"));
//   street.Play(30 * 240);                 // as a beginner
//   EXPECT_EQ(street.result, "wid");
#pragma once

#include "ai/game_world.h"
#include "core/ground.h"
#include "core/ground_options.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "hud/hud.h"
#include "platform/app/driver.h"
#include "stage/main_world_fun.h"
#include "tests/journey/players/beginner.h"
#include "tests/support/screen.h"
#include "tests/support/temporary.h"
#include "ui/pictures/sl_texture_atlas.h"
#include "ui/sl_ui_maker.h"
#include "ui/widgets/widgets.h"

class Street {
 public:
  using Value = base::Value;

  Street() {
    ui::RegisterWidgets(maker_);
    OpenScreen(ground_, driver_);
    const auto read = [this](const char* file) { return ground_.files.Read(file); };
    maker_.atlas.SetSource("fight", "fight.xml", read("res/ui/fight.atf"), read("res/ui/fight.xml"));
    mind_.Attach(fights_.desk);
  }
  ~Street() { fights_.world.Empty(); }

  // With what stands round a fight; a chase needs it. Its end is told by the stage, not by `result`.
  void ShowHud() { hud_ = base::MakeRef<hud::Hud>(maker_, fights_); }

  // What a hero is worth who wears what he came with.
  struct Hero {
    double life = 260, attack = 24, defence = 12;
    static Hero OfLevel(int level) { return {260.0 + 20 * level, 24.0 + 2 * level, 12.0 + level}; }
  };
  // True when the fight has begun.
  bool Enter(const std::string& level, const Hero& hero) {
    result = "";
    fights_.EnterGameLevel({.level = level,
                            .hero = {.id = "guest_0",
                                     .url = "hero0",
                                     .attack = int(hero.attack),
                                     .defence = int(hero.defence),
                                     .life = hero.life,
                                     .crit = 6,
                                     .jumps = true,
                                     .character = "charMaster0Lv0",
                                     .special = {.time = 10}},
                            .brief = {.wasHere = true}},
                           [this](const std::string& told) { result = told; });
    for (int i = 0; i < 900 && result.empty(); ++i) Step();
    return result == "enter";
  }
  bool Enter(const std::string& level) { return Enter(level, Hero()); }
  void Step() {
    driver_.Step();
    driver_.time.workers.Settle();
  }

  // Frames until the outcome.
  int Play(int most, Beginner::Habit habit = Beginner::Habit::Strikes) {
    Beginner beginner(driver_, fights_.world, habit);
    int frames = combo = 0;
    for (; frames < most && result == "enter"; ++frames) {
      beginner.Act();
      Step();
      if (const auto hero = stage().hero()) combo = std::max(combo, hero->comboHit());
    }
    beginner.Rest();
    return frames;
  }

  // An opponent who never falls, once his body is there.
  world::SceneObject* Call(const char* kind, const world::Vector& place) {
    const std::string id = stage().placements.ShowObject(
        kind, {.x = int(place.x), .z = int(place.z)});
    world::SceneObject* fighter = nullptr;
    for (int i = 0; i < 30 && !(fighter && fighter->role()); ++i) {
      Step();
      fighter = world().scene.GetObject<world::SceneObject>(id);
    }
    if (!fighter) return nullptr;
    fighter->SetMaxLife(kEndless);
    fighter->SetLife(kEndless);
    return fighter;
  }

  static constexpr double kEndless = 1e9;
  std::string result;
  int combo = 0;  // the longest row of blows of the last `Play`
  platform::app::Driver& driver() { return driver_; }
  stage::GameCopyBase& stage() { return *fights_.currentGame(); }
  world::World& world() { return fights_.world; }

 private:
  Temporary folder_;
  platform::app::Driver driver_;
  core::Ground ground_{driver_.app, NewPlayerIn(folder_)};
  core::GameManager game_{ground_};
  ui::SLUIMaker maker_{game_};
  stage::MainWorldFun fights_{game_, maker_};
  ai::GameWorld mind_{fights_.world};
  base::Ref<hud::Hud> hud_;
};
