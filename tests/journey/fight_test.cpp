// A fight as a new player has it: a level of the built content, by keys alone.
#include <gtest/gtest.h>

#include <cmath>

#include "ai/game_world.h"
#include "core/ground.h"
#include "platform/app/driver.h"
#include "stage/main_world_fun.h"
#include "tests/support/temporary.h"
#include "ui/sl_ui_maker.h"
#include "ui/widgets/widgets.h"

namespace {

using base::Value;

class Fight {
 public:
  Fight() {
    ui::RegisterWidgets(maker_);
    ground_.device.equipment.Init([] {}, {1136, 640}, {1136, 640});
    driver_.Advance(1100);
    ground_.device.layers.Init([] {}, ground_.device.equipment.gameScale());
    driver_.Step();
    mind_.Attach(fights_.desk);
  }
  ~Fight() { fights_.world.Empty(); }

  // True when the fight has begun.
  bool Enter(const std::string& level, double life = 260) {
    result = "";
    fights_.EnterGameLevel(
        Value::Record({{"id", "guest_0"}, {"url", "hero0"}, {"atk", 24}, {"def", 12}, {"crit", 6},
                       {"critFactor", 1.2}, {"life", life}, {"maxLife", life},
                       {"wushuangTime", 10}, {"skillBufferTime", 10}, {"skillBufferSpeed", 0.2}}),
        level, Value::Record({{"everIn", 1}, {"jump", 1}, {"attackPeriod", 1}}),
        [this](const std::string& told) { result = told; });
    for (int i = 0; i < 900 && result.empty(); ++i) Step();
    return result == "enter";
  }
  void Step() {
    driver_.Step();
    driver_.time.workers.Settle();
  }

  // Runs towards the nearest enemy and strikes, as a beginner would. Frames until the outcome.
  int Play(int most) {
    using platform::app::KeyEvent;
    int frames = 0;
    for (; frames < most && result == "enter"; ++frames) {
      const auto hero = fights_.world.master.Lock();
      if (!hero) break;
      const world::SceneObject* enemy = control::NearestEnemy(*hero);
      const double x = enemy ? enemy->x() - hero->x() : 500, z = enemy ? enemy->z() - hero->z() : 0;
      Hold('D', x > 90);
      Hold('A', x < -90);
      Hold('W', z > 35);
      Hold('S', z < -35);
      const bool strikes = enemy && std::abs(x) < 170 && std::abs(z) < 60;
      Hold('I', strikes && frames % 8 < 3);
      Step();
    }
    for (const int key : {'A', 'D', 'W', 'S', 'I'}) Hold(key, false);
    return frames;
  }
  void Hold(int key, bool down) {
    if (held_[key] == down) return;
    held_[key] = down;
    platform::app::KeyEvent event(key, down);
    driver_.app.keys.Send(event);
  }

  std::string result;
  stage::GameCopyBase& stage() { return *fights_.currentGame(); }
  world::World& world() { return fights_.world; }

 private:
  Temporary folder_;
  platform::app::Driver driver_;
  core::Ground ground_{driver_.app,
                       {.places = {.application = platform::storage::Files::UsualPlaces().application,
                                   .storage = folder_.path("player")},
                        .sound = platform::media::Mixer::Output::Clock}};
  core::GameManager game_{ground_};
  ui::SLUIMaker maker_{game_};
  stage::MainWorldFun fights_{game_, maker_};
  ai::GameWorld mind_{fights_.world};
  std::map<int, bool> held_;
};

TEST(Fight, ABeginnerWinsTheFirstStageByKeysAlone) {
  Fight fight;
  ASSERT_TRUE(fight.Enter("level1"));
  const int frames = fight.Play(30 * 240);
  EXPECT_EQ(fight.result, "wid");
  const Value result = fight.stage().GetFightResult();
  std::printf("%d s, life %g, hits taken %d, score %d\n", frames / 30,
              result["masterLife"].toNumber(), result["hitedTimes"].toInt(),
              result["score"].toInt());
}

}  // namespace
