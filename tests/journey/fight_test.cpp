// A fight as a new player has it: a level of the built content, by keys alone.
#include <gtest/gtest.h>

#include "ai/game_world.h"
#include "core/ground.h"
#include "platform/app/driver.h"
#include "stage/main_world_fun.h"
#include "tests/journey/beginner.h"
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

  // Frames until the outcome.
  int Play(int most) {
    int frames = 0;
    for (; frames < most && result == "enter"; ++frames) {
      beginner_.Act();
      Step();
    }
    beginner_.Rest();
    return frames;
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
  Beginner beginner_{driver_, fights_.world};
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
