// A fight as a new player has it: a level of the built content, by keys alone.
#include <fmt/format.h>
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
        level, Value::Record({{"everIn", 1}, {"jump", 1}, {"attackPeriod", 1},
                              {"masterChar", "charMaster0Lv0"}}),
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

  // An opponent who never falls, once his body is there.
  world::SceneObject* Call(const char* kind, const world::Vector& place) {
    const std::string id = stage().placements.ShowObject(
        kind, Value::Record({{"x", place.x}, {"z", place.z}}));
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

  // The practice street with ten of them, and a hero whom the AI steers.
  bool EnterTen(std::uint64_t seed) {
    constexpr const char* kWho[] = {"grunt", "nipper", "lanky"};
    if (!Enter("practice", kEndless)) return false;
    world().random = base::Random(seed);
    for (int i = 0; i < 10; ++i) {
      opponents.push_back(Call(kWho[i % 3], {700.0 + i % 5 * 130, 0, 90.0 + i / 5 * 260}));
      if (!opponents.back()) return false;
    }
    stage().hero()->SetAutoFight(true);
    return true;
  }

  static constexpr double kEndless = 1e9;
  std::string result;
  std::vector<base::Weak<world::SceneObject>> opponents;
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

TEST(Fight, InAutoFightTheHeroWinsTheFirstChapter) {
  for (const char* level : {"level1", "level2", "level3"}) {
    Fight fight;
    ASSERT_TRUE(fight.Enter(level));
    fight.stage().hero()->SetAutoFight(true);
    for (int frames = 0; frames < 30 * 240 && fight.result == "enter"; ++frames) fight.Step();
    EXPECT_EQ(fight.result, "wid") << level;
  }
}

TEST(Fight, TheSameSeedGivesTheSameFight) {
  const auto tell = [](std::uint64_t seed) {
    Fight fight;
    EXPECT_TRUE(fight.EnterTen(seed));
    std::string text;
    for (int i = 0; i < 900; ++i) {
      fight.Step();
      for (const auto& fighter : fight.opponents) {
        text += fmt::format("{:.3f} {:.3f} {}, ", fighter->x(), fighter->z(), fighter->action());
      }
    }
    return text;
  };
  const std::string once = tell(7);
  EXPECT_TRUE(tell(7) == once);
  EXPECT_FALSE(tell(8) == once);
}


// A hero who only stands there: each kind comes to him before it strikes, and from its own distance.
TEST(Fight, OpponentsStrikeFromWhereTheyReach) {
  constexpr int kTwoMinutes = 3600;
  std::map<std::string, double> reach;
  for (const char* kind : {"nipper", "grunt", "lanky"}) {
    Fight fight;
    ASSERT_TRUE(fight.Enter("practice", Fight::kEndless));
    const world::SceneObject& opponent = *fight.Call(kind, {700, 0, 200});
    int strikes = 0, landed = 0;
    std::string before;
    for (int tick = 0, hits = 0; tick < kTwoMinutes; ++tick) {
      fight.Step();
      const std::string now = opponent.action();
      strikes += now != before && now.starts_with("attack");
      before = now;
      if (std::exchange(hits, opponent.hitTimes()) == opponent.hitTimes()) continue;
      ++landed;
      reach[kind] += std::abs(fight.stage().hero()->x() - opponent.x());
    }
    reach[kind] /= std::max(landed, 1);
    EXPECT_GT(strikes, 15) << kind;
    EXPECT_GT(landed, strikes / 3) << kind;
  }
  EXPECT_LT(reach["nipper"], reach["grunt"]);
  EXPECT_LT(reach["grunt"], reach["lanky"]);
}

// Ten minutes of it: who has his enemy before him does something, and who runs gets somewhere.
TEST(Fight, NobodyDozesOrRunsAgainstAWall) {
  constexpr double kReach = 230;
  constexpr int kMinutes = 10, kDozes = 300, kStuck = 90;  // the last two in ticks
  Fight fight;
  ASSERT_TRUE(fight.EnterTen(3));
  struct Watch {
    world::Vector place;
    int idle = 0, stuck = 0;
  };
  std::vector<Watch> watches(fight.opponents.size());
  int longestIdle = 0, longestStuck = 0;
  for (int tick = 0; tick < kMinutes * 60 * 30; ++tick) {
    fight.Step();
    for (std::size_t i = 0; i < watches.size(); ++i) {
      const world::SceneObject& fighter = *fight.opponents[i];
      const world::SceneObject& hero = *fight.stage().hero();
      auto& [place, idle, stuck] = watches[i];
      const bool isNear = std::hypot(hero.x() - fighter.x(), hero.z() - fighter.z()) < kReach;
      const bool runs = fighter.action() == "run" || fighter.action() == "fastRun";
      idle = isNear && fighter.action() == "readySide" ? idle + 1 : 0;
      stuck = runs && place == fighter.place() ? stuck + 1 : 0;
      place = fighter.place();
      longestIdle = std::max(longestIdle, idle);
      longestStuck = std::max(longestStuck, stuck);
    }
  }
  EXPECT_LT(longestIdle, kDozes);
  EXPECT_LT(longestStuck, kStuck);
}

}  // namespace
