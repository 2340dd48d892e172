// One level that uses much of what a writer has, played to its end: each record does what it says.
#include <gtest/gtest.h>

#include <set>

#include "ai/role/acd_role.h"
#include "camera/camera_fight.h"
#include "protocol/fight_names.h"
#include "stage/actions/actions.h"
#include "tests/cutscene/own_level.h"

namespace {

// Plays levels written as JSON in a running game and checks what each record leaves behind. SetUp
// signs in first; if that fails, the test body does not run. EnterOwn starts a fight from a level
// and, where given, settings for its monsters or game. Do then adds actions by hand, Step lets the
// fight go on, and Until steps until a condition holds or its limit is reached. A fight's outcome
// is read from result, the rest from the roles, the camera and the scene.
struct WholeLevel : testing::Test, OwnLevel {
  void SetUp() override { ASSERT_TRUE(SignIn()); }
};

// The records form a chain. gameInit sends the hero along his road, the end of that road sinks the
// gate, and the event named sunk brings the boss with his life bar, his camera and a loss of 7.
// The gate and the boss have areas of their own, so the areaClear without an areaID comes with the
// walker's death, while the boss still lives. The boss's death then clears the area named end and
// wins.
constexpr char kLevel[] = R"({
    "monster": [
        {"id": "walker", "character": null, "showType": "now", "x": 700, "z": 230},
        {"id": "gate", "className": {"mode": 0, "idArr": ["gate"]}, "areaID": "scenery",
         "showType": "now", "x": 900, "z": 250},
        {"id": "boss", "character": null, "isBoss": 1, "areaID": "end", "x": 800, "z": 300}],
    "event": [
        {"type": "timer", "id": "limit", "interval": 150, "repeat": 1, "showTimer": 1,
         "action": [{"type": "failed"}]},
        {"type": "gameInit", "action": [
            {"type": "addTime", "time": 3000, "eventID": ["limit"]},
            {"type": "setRoad", "id": "uid", "action": "run", "road": [{"x": 300, "z": 250}, {"x": 500, "z": 250}],
             "overAction": [{"type": "changeObjectAttri", "id": "gate", "attri": "y", "max": -120,
                             "speed": 20, "eventID": "sunk"}]},
            {"type": "setRoad", "id": "walker", "isBeAttacked": 1, "action": "run",
             "road": [{"x": 900, "z": 230}, {"x": 1400, "z": 230}, {"x": 1400, "z": 350}],
             "overAction": [{"type": "lifechange", "id": "target", "lifeType": 0, "param": -5}]}]},
        {"type": "changeObjectAttriOver", "eventID": "sunk", "action": [
            {"type": "showObject", "id": "boss"},
            {"type": "showBossLife", "id": "boss"},
            {"type": "cameraVerticalTarget", "id": "boss"},
            {"type": "lifechange", "id": "boss", "lifeType": 0, "param": -7}]},
        {"type": "timer", "interval": 10, "repeat": 2, "action": [{"type": "addEvent", "event": [
            {"type": "timer", "interval": 20, "repeat": 1, "action": [
                {"type": "lifechange", "id": "uid", "lifeType": 0, "param": -10}]}]}]},
        {"type": "areaClear", "action": [{"type": "showObject", "id": "uid", "x": 600, "z": 250}]},
        {"type": "areaClear", "areaID": "end", "action": [{"type": "win"}]}]})";

// The settings give the gate a class of its own that is mere scenery. The walker and the boss have
// a null character and still come out as grunts, with 60 life each: 60 - 5 = 55 and 60 - 7 = 53
// below.
TEST_F(WholeLevel, EachRecordDoesWhatItSays) {
  ASSERT_TRUE(EnterOwn(kLevel, R"({"monsters": {
      "gate": {"type": "DisplayObject", "url": "res/world/role/coin"},
      "grunt": {"url": "res/world/role/grunt", "groupID": "monster", "input": "ArcadeInput",
                "isBeAttacked": 1, "speed": 7, "life": 60}}})"));
  const auto& camera = *fights.world.scene.camera();
  // While the road from gameInit lasts, the player cannot steer the hero and the camera does not
  // follow him. Both come back at the road's end, which is checked further down.
  EXPECT_FALSE(hero().input()->isActive());
  EXPECT_NE(camera.target(), &hero());
  Step(8);
  // The reference is kept to the end of the test, so the walker has to stay in the scene until
  // SetDie is called on him.
  auto& walker = *Find("walker");
  EXPECT_GT(walker.x(), 700);
  walker.JumpHor(-30, 10, 3);  // a blow throws him off his road

  // 500 is the x of the last point of the hero's road. His input becomes active again there, so
  // his place can be compared exactly.
  ASSERT_TRUE(Until([this] { return hero().input()->isActive(); }, 0.2));
  EXPECT_EQ(hero().x(), 500);
  EXPECT_EQ(camera.target(), &hero());
  // The throw ends the road long before 1400, yet its overAction must still run. The target there
  // is the walker himself, who loses 5 of his 60.
  ASSERT_TRUE(Until([&] { return walker.input()->isActive(); }, 0.1));
  EXPECT_EQ(walker.life(), 55) << "a road that is broken off is over, too";

  // The boss has no showType, so he is missing until the showObject behind the sunk gate. Finding
  // him proves that changeObjectAttriOver came with the eventID sunk.
  ASSERT_TRUE(Until([this] { return Find("boss") != nullptr; }, 0.2)) << "the gate has sunk";
  EXPECT_EQ(fights.world.scene.GetObject("gate")->y(), -120);
  Step();
  EXPECT_EQ(Find("boss")->life(), 53);
  EXPECT_TRUE(Shows("4x")) << "his life";
  // The mode belongs to CameraFight, so the cast has to succeed before it is read. The ASSERT
  // stops the test where the scene has another kind of camera.
  const auto* fightCamera = dynamic_cast<const camera::CameraFight*>(&camera);
  ASSERT_TRUE(fightCamera);
  EXPECT_EQ(fightCamera->mode(), camera::CameraFight::MODE_VERTICAL);

  // The outer timer fires twice, and both times it adds the same inner timer. If both copies ran,
  // the hero would lose 20 instead of 10. Sixty steps leave room for the second copy to show
  // itself: 10 + 10 + 20 = 40.
  Step(60);
  EXPECT_EQ(hero().life(), hero().maxLife() - 10) << "what is added twice happens once";
  // His death leaves nobody in the area without a name. The areaClear for it moves the hero from
  // the end of his road at 500 to 600.
  walker.SetDie();
  ASSERT_TRUE(Until([this] { return hero().x() == 600; }, 0.2));
  // This is more than the 150 of the timer called limit, which would have ended the fight with
  // failed. The addTime in gameInit put that off, so the result has not changed yet.
  Step(160);
  EXPECT_EQ(result, "enter") << "there was a bonus on the time limit";
  Find("boss")->SetDie();
  EXPECT_TRUE(Until([this] { return result == "wid"; }, 0.2));
}

// Hit stops, pauses, both at once, and other scenes.
TEST_F(WholeLevel, TheTimeOfAFightIsThatOfItsTicks) {
  ASSERT_TRUE(EnterOwn("{}"));
  const auto& scene = fights.world.scene;
  // Compares the time that the fight reports with the frames counted by the scene. currentFrame is
  // one ahead of the ticks that are over: 1 stands for 0 ms and 21 for 20 times kFrameMs. The
  // scene is held by reference, so each call sees the present count.
  const auto expectTicks = [&](const char* when) {
    const double ticks = (scene.currentFrame - 1) * base::Frames::kFrameMs;
    EXPECT_NEAR(fights.GetFightResult()["time"].toNumber(), ticks, 1) << when;
  };
  Step(20);
  // The stop of 5 is looked at after 2 steps, so it is still going on when the pause begins. That
  // order tests the two on top of each other; the 10 steps after Restore then outlast what is left
  // of the stop.
  effects.timeStop.Play(5);
  Step(2);
  expectTicks("in a hit stop");
  fights.world.scene.Pause();
  Step(30);
  fights.world.scene.Restore();
  Step(10);
  expectTicks("after a pause in it");
  // The fight moves to another scene here. Neither the frame count nor the reported time may start
  // anew on its own, or the two would drift apart.
  Do(R"([{"type": "setMap", "className": "arena2"}])");
  Step(60);
  EXPECT_TRUE(scene.running());
  expectTicks("in another scene");
  ASSERT_TRUE(PlayFilm(R"([{"id": 1, "action": "timeDelay", "time": 2},
                           {"id": 2, "idPrevType": 1, "action": "completeFun"}])"));
  ASSERT_TRUE(FilmEnds(3));
  expectTicks("after a film, behind which it goes on");
}

TEST_F(WholeLevel, ARoadInPlaceOfAnotherLeadsToTheNext) {
  ASSERT_TRUE(EnterOwn(R"({"monster": [{"id": "guard", "character": null, "showType": "now", "x": 500, "z": 250}]})"));
  // This road leads to 900 and is replaced after 5 steps. Its end must not come back once the
  // second road is given.
  Do(R"([{"type": "setRoad", "id": "guard", "action": "run", "road": [{"x": 900, "z": 250}]}])");
  Step(5);
  // The second road ends at 600 and its overAction gives a third, where self is the guard whose
  // road has just ended. He has to reach 800 by way of 700, which fails if the replaced road still
  // holds him or if the overAction is lost.
  Do(R"([{"type": "setRoad", "id": "guard", "action": "run", "road": [{"x": 600, "z": 250}], "overAction": [
          {"type": "setRoad", "id": "self", "action": "run", "road": [{"x": 700, "z": 250}, {"x": 800, "z": 300}]}]}])");
  EXPECT_TRUE(Until([this] { return Find("guard")->x() == 800; }, 0.1));
}

TEST_F(WholeLevel, AFilmWithoutANameIsOverToo) {
  // The playScriptOver record names no film, and the film below has no name either. The two must
  // still match, or the level could not be won.
  ASSERT_TRUE(EnterOwn(R"({"event": [{"type": "playScriptOver", "action": [{"type": "win"}]}]})"));
  // The film has a single record that completes it, so it is over almost as soon as the script
  // action starts it.
  WriteFilm(R"([{"id": 1, "action": "completeFun"}])");
  Do(R"([{"type": "script", "url": "res/world/film"}])");
  EXPECT_TRUE(Until([this] { return result == "wid"; }, 0.2));
}

TEST_F(WholeLevel, WhoComesAgainBringsNothingTwice) {
  // He has no showType and comes when he is called. His init event adds a timer that takes 1 from
  // the other one, whose life therefore counts how many such timers have run.
  ASSERT_TRUE(EnterOwn(R"({"monster": [
      {"id": "other", "character": null, "showType": "now", "x": 900, "z": 250},
      {"id": "he", "character": null, "x": 500, "z": 250, "event": [{"type": "init", "action": [
          {"type": "addEvent", "event": [{"type": "timer", "interval": 30, "repeat": 1, "action": [
              {"type": "lifechange", "id": "other", "lifeType": 0, "param": -1}]}]}]}]}]})"));
  const double life = Find("other")->life();
  // He comes, goes and comes again, 5 steps apart, so init has two chances to add the timer.
  for (const char* comes : {"showObject", "removeObject", "showObject"}) {
    Do(std::string(R"([{"id": "he", "type": ")") + comes + "\"}]");
    Step(5);
  }
  // 40 steps are more than the interval of 30, even when counted from his second coming. A timer
  // added twice would have taken 2 by now.
  Step(40);
  EXPECT_EQ(Find("other")->life(), life - 1);
}

TEST_F(WholeLevel, WhoeverSteersTheHeroHeStaysIt) {
  ASSERT_TRUE(EnterOwn("{}"));
  // One of the inputs steers by itself and the other listens to a device. After each change the
  // fight's master and the camera's target must be the same hero object as before, and his input
  // must be on.
  for (const char* controls : {"GameUserAiInput", "GameUserInputDeviceFight2D"}) {
    Do(std::string(R"([{"type": "setUserInput", "input": ")") + controls + "\"}]");
    EXPECT_EQ(fights.world.master.get(), &hero()) << controls;
    EXPECT_EQ(fights.world.scene.camera()->target(), &hero()) << controls;
    EXPECT_TRUE(hero().input()->isActive()) << controls;
  }
}

TEST_F(WholeLevel, WhoIsCalledToLeapLandsWhereHeShall) {
  ASSERT_TRUE(EnterOwn(R"({"monster": [{"id": "acrobat", "character": null, "x": 500, "z": 250}]})"));
  // The acrobat is not in the scene yet, because his record has no showType; jumpTo itself has to
  // bring him. That is why the wait below checks that he is found before it asks for his x.
  Do(R"([{"type": "jumpTo", "id": "acrobat", "time": 20, "destX": 800, "destZ": 300, "acceleration": -3,
          "overAction": [{"type": "lifechange", "id": "acrobat", "lifeType": 0, "param": -1}]}])");
  ASSERT_TRUE(Until([this] { return Find("acrobat") && Find("acrobat")->x() == 800; }, 0.05));
  // He is at his x before the leap is quite over. Two more steps let him land, after which his
  // input is active again.
  Step(2);
  EXPECT_EQ(Find("acrobat")->z(), 300);
  EXPECT_TRUE(Find("acrobat")->input()->isActive());
}

TEST_F(WholeLevel, PassersByStrollAndAreNobodysEnemy) {
  // Both passers-by start 20 in x and 50 in z from the guard, well within reach of an enemy. He
  // has no groupID and she has NEUTRALITY, while the character grunt that both name belongs to the
  // monsters. Neither way of writing it may make them fight or be fought.
  ASSERT_TRUE(EnterOwn(R"({"monster": [
      {"id": "guard", "showType": "now", "x": 500, "z": 250},
      {"id": "he", "className": {"mode": 0, "idArr": ["he"]}, "showType": "now", "x": 480, "z": 200,
       "character": "grunt", "activeAreas": [{"x": 400, "z": 100, "width": 400, "depth": 300}]},
      {"id": "she", "className": {"mode": 0, "idArr": ["she"]}, "showType": "now", "x": 520, "z": 300,
       "character": "grunt", "activeAreas": [{"x": 400, "z": 100, "width": 400, "depth": 300}]}]})",
                       R"({"monsters": {
      "grunt": {"url": "res/world/role/grunt", "groupID": "monster", "input": "ArcadeInput", "speed": 7, "life": 60},
      "he": {"url": "res/world/role/grunt", "input": "ArcadeInput", "speed": 5, "isBeAttacked": 1},
      "she": {"url": "res/world/role/grunt", "input": "ArcadeInput", "speed": 5, "isBeAttacked": 1,
              "groupID": "NEUTRALITY", "life": 9}}})"));
  // Collects who was seen moving in any of the 600 steps. A stroll has rests, so one look would
  // not do.
  std::set<std::string> moved;
  for (int i = 0; i < 600; ++i) {
    Step();
    for (const char* id : {"he", "she"}) {
      if (Find(id)->IsHorMoving()) moved.insert(id);
      const auto* role = mind.control().group().getArcadeRole(id);
      ASSERT_TRUE(role);
      EXPECT_FALSE(role->enemyLockOn) << id;
    }
    // The guard may have nobody in sight yet, but whoever he locks on must be the hero and neither
    // of the two beside him.
    const auto* enemy = mind.control().group().getArcadeRole("guard")->enemyLockOn;
    EXPECT_TRUE(!enemy || enemy->roleTag == hero().id);
  }
  EXPECT_EQ(moved, (std::set<std::string>{"he", "she"}));
}

// What may be written, some stage does.
TEST_F(WholeLevel, EachActionIsDone) {
  ASSERT_TRUE(EnterOwn("{}", R"({"gameClass": "GameCopyShoot"})"));
  const auto& own = fights.currentGame()->ownActions();
  // A name counts as done when either the common actions or those of this game class have it. A
  // kind that is added to the table without an action in one of the two fails here under its own
  // name.
  for (const base::FieldTable* kind : writing::ActionTable().kinds) {
    const std::string_view name = kind->title.name;
    EXPECT_TRUE(stage::Actions::Find(name) || own.contains(name)) << name;
  }
}

}  // namespace
