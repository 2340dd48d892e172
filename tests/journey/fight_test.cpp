// A fight as a new player has it: a level of the built content, by keys alone.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "tests/journey/players/street.h"

namespace {

using base::Value;

using Fight = Street;

// The practice street with ten of them, and a hero whom the AI steers.
struct Crowd : Street {
  bool Enter(std::uint64_t seed) {
    constexpr const char* kWho[] = {"grunt", "nipper", "lanky"};
    if (!Street::Enter("practice", {.life = kEndless})) return false;
    world().random = base::Random(seed);
    for (int i = 0; i < 10; ++i) {
      opponents.push_back(Call(kWho[i % 3], {700.0 + i % 5 * 130, 0, 240.0 + i / 5 * 150}));
      if (!opponents.back()) return false;
    }
    stage().hero()->SetAutoFight(true);
    return true;
  }
  std::vector<base::Weak<world::SceneObject>> opponents;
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

// The captain after them wants somebody who looks.
TEST(Fight, InAutoFightTheHeroWinsTheFirstStages) {
  for (const char* level : {"level1", "level2"}) {
    Fight fight;
    ASSERT_TRUE(fight.Enter(level));
    fight.stage().hero()->SetAutoFight(true);
    for (int frames = 0; frames < 30 * 240 && fight.result == "enter"; ++frames) fight.Step();
    EXPECT_EQ(fight.result, "wid") << level;
  }
}

// On the pier the captain waits for the hero far behind the second wave.
TEST(Fight, NobodyWaitsInAnEmptyStreet) {
  for (const bool isAuto : {false, true}) {
    Fight fight;
    ASSERT_TRUE(fight.Enter("level3", {.life = Fight::kEndless, .attack = 1000}));
    const auto hero = fight.stage().hero();
    hero->SetAutoFight(isAuto);
    Beginner beginner(fight.driver(), fight.world());
    int empty = 0, longest = 0;
    for (int frames = 0; frames < 30 * 120 && fight.result == "enter"; ++frames) {
      if (!isAuto) beginner.Act();
      fight.Step();
      empty = control::NearestEnemy(*hero) ? 0 : empty + 1;
      longest = std::max(longest, empty);
    }
    beginner.Rest();
    EXPECT_EQ(fight.result, "wid") << isAuto;
    EXPECT_LT(longest, 30 * 8) << isAuto;
  }
}

TEST(Fight, WhoRunsOverTheCoinsHasThem) {
  for (int stage = 1; stage <= 6; ++stage) {
    Fight fight;
    ASSERT_TRUE(
        fight.Enter("level" + std::to_string(stage), {.life = Fight::kEndless, .attack = 1000}));
    const auto coins = [&] {
      int count = 0;
      fight.world().scene.Each([&](world::DisplayObject& object) {
        count += object.id.starts_with("coin");
        return true;
      });
      return count;
    };
    EXPECT_GE(coins(), 3) << stage;
    fight.Play(30 * 120, Beginner::Habit::PicksUp);
    EXPECT_EQ(fight.result, "wid") << stage;
    EXPECT_EQ(coins(), 0) << stage;
  }
}

TEST(Fight, TheSameSeedGivesTheSameFight) {
  const auto tell = [](std::uint64_t seed) {
    Crowd fight;
    EXPECT_TRUE(fight.Enter(seed));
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

// What a lost fight leaves behind changes nothing in the next one.
TEST(Fight, TheSecondTryIsAFairOne) {
  const auto tell = [](Fight& fight, const std::string& level) {
    fight.world().random = base::Random(7);
    EXPECT_TRUE(fight.Enter(level, {.life = 2600, .attack = 60}));
    fight.stage().hero()->SetAutoFight(true);
    std::string text;
    for (int frames = 0; frames < 30 * 240 && fight.result == "enter"; ++frames) {
      fight.Step();
      fight.world().scene.Each([&](const world::DisplayObject& object) {
        text += fmt::format("{} {:.3f} {:.3f}, ", object.id, object.x(), object.z());
        return true;
      });
    }
    return text + fight.result;
  };
  for (const char* level : {"level2", "level5"}) {
    Fight first, second;
    ASSERT_TRUE(second.Enter(level, {.life = 30}));
    second.Play(30 * 240);
    EXPECT_EQ(second.result, "faled") << level;
    EXPECT_TRUE(tell(second, level) == tell(first, level)) << level;
  }
}

// A hero who only stands there: each kind comes to him before it strikes, and from its own
// distance.
TEST(Fight, OpponentsStrikeFromWhereTheyReach) {
  constexpr int kTwoMinutes = 3600;
  std::map<std::string, double> reach;
  for (const char* kind : {"nipper", "grunt", "lanky"}) {
    Fight fight;
    ASSERT_TRUE(fight.Enter("practice", {.life = Fight::kEndless}));
    const world::SceneObject& opponent = *fight.Call(kind, {700, 0, 300});
    int strikes = 0, landed = 0;
    std::string before;
    for (int tick = 0, hits = 0; tick < kTwoMinutes; ++tick) {
      fight.Step();
      const std::string now = opponent.action();
      strikes += now != before && now.starts_with("attack");
      before = now;
      if (std::exchange(hits, opponent.hitTimes()) == opponent.hitTimes()) continue;
      ++landed;
      const world::Vector way = fight.stage().hero()->place() - opponent.place();
      reach[kind] += std::hypot(way.x, way.z);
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
  Crowd fight;
  ASSERT_TRUE(fight.Enter(3));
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
