// Films of steps that nobody would write in this order. Whatever they do, they come to an end, by
// themselves or by two taps, and the fight behind them goes on.
#include <gtest/gtest.h>

#include "tests/cutscene/own_level.h"
#include "tests/cutscene/studio.h"
#include "tests/support/errors.h"

namespace {

// Each as it stands in a list, after `id` and `idPrevType`. "@" is one of four figures: two of the
// film's own, "a" and "b" of the stage.
constexpr const char* kSteps[] = {
    R"("action": "timeDelay", "time": 0.5)",
    R"("action": "message", "msg": "well", "beginTime": 0, "endTime": 0.7)",
    R"("action": "addRoleAbsolute", "roleID": "@", "sourceName": "grunt", "pos": "600,0,200")",
    R"("action": "addRoleAbsolute", "roleID": "@", "sourceName": "nipper", "pos": "900,0,300")",
    R"("action": "roleMoveRelativeRole", "roleID": "@", "relativeRoleID": "@", "pos": "200,0,40")",
    R"("action": "roleMoveRelativeRole", "roleID": "@", "relativeRoleID": "@", "pos": "-90,30,0")",
    R"("action": "roleMoveRelativeScreen", "roleID": "@", "pos": "300,0,0", "localType": 1)",
    R"("action": "geDouRoleAction", "roleID": "@", "roleAction": "readySide")",
    R"("action": "geDouRoleAction", "roleID": "@", "roleAction": "attack0", "time": 1)",
    R"("action": "geDouRoleAction", "roleID": "@", "roleAction": "readySide", "time": -1)",
    R"("action": "geDouRoleRemove", "roleID": "@")",
    R"("action": "addOrRemoveAllRole", "isShow": false)",
    R"("action": "addOrRemoveAllRole", "isShow": true)",
    R"("action": "addGedouAddScene", "sourceName": "arena2")",
    R"("action": "geDouSceneRemove")",
    R"("action": "cameraRelativeRole", "roleID": "@", "panAngle": 180, "distance": 400,
       "lookAtPosition": "0,100,0", "beginTime": 0, "endTime": 1)",
    R"("action": "addTouchLisner")",
    R"("action": "addSkip", "isOpen": true)",
    R"("action": "addSkip")"};

std::string RandomFilm(base::Random& random) {
  constexpr int kLength = 14;
  constexpr const char* kFigures[] = {"x", "y", "a", "b"};
  std::string list = R"([{"id": 1, "action": "addTouchLisner"})";
  const auto add = [&](int id, std::string step) {
    for (std::size_t at; (at = step.find('@')) != step.npos;) {
      step.replace(at, 1, kFigures[random.below(4)]);
    }
    const int after = 1 + random.below(id - 1);
    list += fmt::format(",\n {{\"id\": {}, \"idPrevType\": {}, {}}}", id, after, step);
  };
  for (int id = 2; id <= kLength; ++id) add(id, kSteps[random.below(int(std::size(kSteps)))]);
  add(kLength + 1, R"("action": "completeFun")");
  return list + "]";
}

// True when it has ended. `step` lets a frame pass.
bool ComesToAnEnd(platform::app::Driver& driver, const std::function<bool()>& isOver,
                  const std::function<void()>& step) {
  constexpr int kFrames = 20 * 30;
  const auto ends = [&] {
    for (int frames = 0; frames < kFrames && !isOver(); ++frames) step();
    return isOver();
  };
  if (ends()) return true;
  driver.Tap({500, 300});
  step();
  driver.Tap({500, 300});
  return ends();
}

TEST(RandomFilms, EndWithoutAStage) {
  Studio studio;
  const ReportedErrors errors;  // they say that nobody is there, and the like
  base::Random random(1);
  for (int film = 0; film < 60; ++film) {
    const std::string steps = RandomFilm(random);
    ASSERT_TRUE(studio.Play(steps));
    ASSERT_TRUE(ComesToAnEnd(studio.driver, [&] { return studio.ends > 0; }, [&] { studio.Step(); }))
        << steps;
    EXPECT_EQ(studio.world.scene.count(), 0u) << steps;
  }
}

struct RandomFilmsInAFight : testing::Test, OwnLevel {};

TEST_F(RandomFilmsInAFight, EndAndItGoesOn) {
  ASSERT_TRUE(SignIn());
  ASSERT_TRUE(EnterOwn(R"({"monster": [{"id": "a", "areaID": "w", "showType": "now", "x": 500, "z": 230},
                                       {"id": "b", "areaID": "w", "showType": "now", "x": 700, "z": 250}],
                           "event": [{"type": "areaClear", "areaID": "w", "action": [{"type": "win"}]}]})"));
  base::Random random(2);
  {
    const ReportedErrors errors;
    for (int film = 0; film < 40; ++film) {
      const std::string steps = RandomFilm(random);
      SCOPED_TRACE(steps);
      hero().SetLife(hero().maxLife());
      Step(random.below(20));
      ASSERT_TRUE(PlayFilm(steps));
      ASSERT_TRUE(ComesToAnEnd(driver, [&] { return !films.playing(); }, [&] { Step(); }));
      EXPECT_TRUE(hero().visible() && hero().input()->isActive());
      for (const char* id : {"a", "b"}) ASSERT_TRUE(Find(id) && Find(id)->visible()) << id;
    }
  }
  for (const char* id : {"a", "b"}) Find(id)->SetDie();
  EXPECT_TRUE(Until([this] { return result == "wid"; }, 0.2));
}

}  // namespace
