// A film may begin at any moment of a fight, and the fight goes on as it was.
#include <gtest/gtest.h>

#include "tests/cutscene/own_level.h"

namespace {

struct AnyMoment : testing::Test, OwnLevel {
  void SetUp() override { ASSERT_TRUE(SignIn()); }
  void Press(int code, bool down = true) {
    platform::app::KeyEvent event(code, down);
    driver.app.keys.Send(event);
  }
};

// Three opponents in one area, and a win as soon as that area is clear. They start far enough
// apart that a film can move one of them without the others.
constexpr char kThree[] = R"({
    "monster": [{"id": "a", "areaID": "w", "showType": "now", "x": 500, "z": 230},
                {"id": "b", "areaID": "w", "showType": "now", "x": 700, "z": 250},
                {"id": "c", "areaID": "w", "showType": "now", "x": 900, "z": 350}],
    "event": [{"type": "areaClear", "areaID": "w", "action": [{"type": "win"}]}]})";

// Each film is a chain: a step begins when the one named in "idPrevType" is done, and completeFun
// ends the film. In the last one the end hangs on the walk of "x", while step 4 changes the scene
// under him. If a walk were lost with its scene, that film would not end.
constexpr std::pair<const char*, const char*> kFilms[] = {
    {"a line", R"([{"id": 1, "action": "message", "msg": "halt", "beginTime": 0, "endTime": 2},
                   {"id": 2, "idPrevType": 1, "action": "completeFun"}])"},
    {"a mark and a walk",
     R"([{"id": 1, "action": "addRoleAbsolute", "roleID": "b", "pos": "600,0,250", "scale": "1,1,1"},
         {"id": 2, "idPrevType": 1, "action": "roleMoveRelativeRole", "roleID": "b",
          "relativeRoleID": "b", "pos": "-150,0,0", "playReady": true},
         {"id": 3, "idPrevType": 2, "action": "completeFun"}])"},
    {"a flashback",
     R"([{"id": 1, "action": "addOrRemoveAllRole", "isShow": false},
         {"id": 2, "idPrevType": 1, "action": "addGedouAddScene", "sourceName": "arena2"},
         {"id": 3, "idPrevType": 2, "action": "message", "msg": "then", "beginTime": 0, "endTime": 1},
         {"id": 4, "idPrevType": 3, "action": "addOrRemoveAllRole", "isShow": true},
         {"id": 5, "idPrevType": 4, "action": "completeFun"}])"},
    {"a change of scene while two walk",
     R"([{"id": 1, "action": "addRoleAbsolute", "roleID": "x", "sourceName": "grunt", "pos": "500,0,300"},
         {"id": 2, "idPrevType": 1, "action": "roleMoveRelativeRole", "roleID": "x",
          "relativeRoleID": "x", "pos": "450,0,0"},
         {"id": 3, "idPrevType": 1, "action": "roleMoveRelativeRole", "roleID": "a",
          "relativeRoleID": "a", "pos": "450,0,0"},
         {"id": 4, "idPrevType": 1, "action": "addGedouAddScene", "sourceName": "arena2"},
         {"id": 5, "idPrevType": 2, "action": "timeDelay", "time": 1},
         {"id": 6, "idPrevType": 5, "action": "completeFun"}])"}};

// Twelve rounds play each of the four films three times, and each time at another moment. The
// first film, for example, comes after 7, 51 and 95 frames of fighting.
TEST_F(AnyMoment, FilmsEndAndTheFightGoesOnAndCanBeWon) {
  ASSERT_TRUE(EnterOwn(kThree));
  for (int round = 0; round < 12; ++round) {
    const auto& [about, steps] = kFilms[round % std::size(kFilms)];
    SCOPED_TRACE(std::string(about) + " in round " + std::to_string(round));
    // The opponents go on hitting between films, and a hero who died would spoil the later rounds.
    hero().SetLife(hero().maxLife());
    Step(7 + 11 * round);
    ASSERT_TRUE(PlayFilm(steps));
    ASSERT_TRUE(FilmEnds(8));
    EXPECT_TRUE(hero().visible() && hero().input()->isActive());
    for (const char* id : {"a", "b", "c"}) {
      const auto* fighter = Find(id);
      ASSERT_TRUE(fighter) << id;
      EXPECT_TRUE(fighter->visible()) << id;
      // The walks of the films must not have carried anybody out of the stage; they add up over
      // the rounds.
      EXPECT_TRUE(fighter->x() > 0 && fighter->x() < 2400) << id << " at " << fighter->x();
      EXPECT_TRUE(fighter->z() > 0 && fighter->z() < 500) << id << " at " << fighter->z();
    }
    // "x" was brought by a film and has to go with it, unlike "a", "b" and "c".
    EXPECT_FALSE(Find("x"));
  }
  // With the three dead the area is clear, so its event must still work after twelve films. The
  // level reports the win as "wid".
  for (const char* id : {"a", "b", "c"}) Find(id)->SetDie();
  EXPECT_TRUE(Until([this] { return result == "wid"; }, 0.2));
}

TEST_F(AnyMoment, WhoRunsWhenAFilmBeginsStandsStill) {
  ASSERT_TRUE(EnterOwn(kThree));
  const auto isRunning = [this] {
    return Find("a")->IsHorMoving() && Find("b")->IsHorMoving();
  };
  // The film has to catch both in the middle of a run; otherwise standing still would prove
  // nothing.
  ASSERT_TRUE(Until(isRunning, 0.2));
  ASSERT_TRUE(PlayFilm(kFilms[0].second));
  // Two frames for the film to take hold before the places are noted. The 40 that follow stay
  // within the line's two seconds, about 60 frames.
  Step(2);
  const double a = Find("a")->x(), b = Find("b")->x();
  Step(40);
  EXPECT_EQ(Find("a")->x(), a);
  EXPECT_EQ(Find("b")->x(), b);
  ASSERT_TRUE(FilmEnds(3));
  EXPECT_TRUE(Until(isRunning, 0.1)) << "they come again";
}

// Who is on a way of the level's own when a film leads him elsewhere.
TEST_F(AnyMoment, WhoIsUnderWayIsAfterwardsAsHeWas) {
  ASSERT_TRUE(EnterOwn(kThree));
  // Both ways switch off the map's height, hits and the fighter's own input, as the check before
  // the film confirms.
  for (const char* way : {R"("type": "jumpTo", "time": 60, "destX": 800, "destZ": 300, "acceleration": -3)",
                          R"("type": "setRoad", "ignoreMapHeight": 1, "action": "run", "road": [{"x": 900, "z": 250}])"}) {
    SCOPED_TRACE(way);
    Do(std::string(R"([{"id": "b", )") + way + "}]");
    Step(10);
    // The reference is used again after the film, so the fighter must still be the same object and
    // not a new one under his name.
    const auto& walker = *Find("b");
    ASSERT_TRUE(walker.ignoreMapHeight && !walker.isBeAttacked && !walker.input()->isActive());
    ASSERT_TRUE(PlayFilm(kFilms[1].second));
    ASSERT_TRUE(FilmEnds(8));
    Step(3);
    // The flags must be those from before the way. If the film gave back what it found at its
    // start, he would stay out of reach and without input.
    EXPECT_TRUE(!walker.ignoreMapHeight && walker.isBeAttacked && walker.input()->isActive());
  }
}

TEST_F(AnyMoment, WhoIsCalledDuringAFlashbackWaitsForHisOwnScene) {
  ASSERT_TRUE(EnterOwn(R"({"monster": [{"id": "boss", "character": null, "x": 700, "z": 250}]})"));
  WriteFilm(R"([{"id": 1, "action": "addGedouAddScene", "sourceName": "arena2"},
                {"id": 2, "idPrevType": 1, "action": "timeDelay", "time": 2},
                {"id": 3, "idPrevType": 2, "action": "completeFun"}])");
  // Boss is called, loses 7 and the film begins, all in one list of actions. He has no figure yet
  // at that point.
  Do(R"([{"type": "showObject", "id": "boss"}, {"type": "lifechange", "id": "boss", "lifeType": 0, "param": -7},
         {"type": "script", "url": "res/world/film"}])");
  // Well within the film's two seconds, so he is still held back.
  Step(40);
  EXPECT_FALSE(Find("boss"));
  ASSERT_TRUE(FilmEnds(4));
  Step(3);
  ASSERT_TRUE(Find("boss"));
  EXPECT_TRUE(Find("boss")->visible());
  // The loss came before he did; it has to be kept for him and applied when he appears.
  EXPECT_EQ(Find("boss")->life(), Find("boss")->maxLife() - 7);
}

constexpr char kOpening[] = R"({"event": [{"type": "processBarHide", "action": [
    {"type": "script", "id": "opening", "url": "res/world/film"}]}]})";

TEST_F(AnyMoment, AFilmThatOpensAStageWaitsForWhoIsAway) {
  WriteFilm(R"([{"id": 1, "action": "timeDelay", "time": 1},
                {"id": 2, "idPrevType": 1, "action": "completeFun"}])");
  auto& life = driver.app.lifecycle;
  // Minimised before the stage is entered, so the film begins while nobody looks. Its one second
  // must not pass until the player is back.
  life.SetMinimised(true);
  ASSERT_TRUE(EnterOwn(kOpening));
  EXPECT_FALSE(FilmEnds(9));
  life.SetMinimised(false);
  EXPECT_TRUE(FilmEnds(2));
}

// The player runs ahead all the time.
TEST_F(AnyMoment, TheHeroWaitsForTheEndOfTheFilmThatOpensHisStage) {
  for (const char* controls :
       {"GameUserInputDeviceFight2D", "GameUserInputDeviceParkour", "GameUserInputDeviceShoot"}) {
    SCOPED_TRACE(controls);
    WriteFilm(R"([{"id": 1, "action": "timeDelay", "time": 9},
                  {"id": 2, "idPrevType": 1, "action": "completeFun"}])");
    // The key is down before the stage exists, so the controls start with it held.
    Press('D');
    ASSERT_TRUE(EnterOwn(kOpening, std::string(R"({"userInput": ")") + controls + "\"}"));
    ASSERT_TRUE(fights.currentGame()->isInScript());
    // A copy, since the place itself changes once he walks.
    const world::Vector place = hero().place();
    for (int i = 0; i < 20; ++i) {
      Press('D');  // a key that is held repeats itself
      Step();
    }
    EXPECT_EQ(hero().place(), place);
    ASSERT_TRUE(FilmEnds(9));
    EXPECT_TRUE(hero().input()->isActive());
    // The key was not released during the film, and one more repeat is enough to make him go.
    Press('D');
    Step(10);
    EXPECT_NE(hero().place(), place) << "he obeys again";
    // Lets go of the key and empties the world, so that the next controls do not inherit either.
    Press('D', false);
    fights.world.Empty();
  }
}

}  // namespace
