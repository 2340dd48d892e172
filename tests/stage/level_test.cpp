// Levels as their files describe them: who comes, what happens, how it ends, and that one may leave
// at any moment.
#include <gtest/gtest.h>

#include "base/codec/json.h"
#include "base/text/text.h"
#include "core/ground.h"
#include "core/ground_options.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "platform/app/driver.h"
#include "stage/main_world_fun.h"
#include "tests/support/errors.h"
#include "tests/support/screen.h"
#include "tests/support/temporary.h"
#include "ui/sl_ui_maker.h"

namespace {

using base::Value;
using world::SceneObject;
using world::WorldEvent;

// A fighter of particles: he needs no model file.
constexpr char kRole[] = R"({"ver":"2.00","mesh":"dust//dust.awp","bound":{"x":0,"y":9,"z":0,"radius":9},
    "baseAct":{"readySide":{"playerMove":1,"show":[{},{}]},"run":{"playerMove":1,"show":[{},{}]},
               "die":{"show":[{},{}]}}})";
// The scene that a test gets unless it writes its own over it. The master's x of 5 is where the
// hero starts, so the first test expects him at {5, 0, 0}; the camera class "none" keeps filming
// out of tests that do not ask about it.
constexpr char kYard[] = R"({"terrian":{},"camera":{"class":"none"},"master":{"x":5},"music":"a.mp3"})";
// The single class that placements name through idArr ["a"]. Its life of 40 returns in the first
// test as both the smallest and the greatest life of a monster.
constexpr char kClasses[] = R"({"a":{"id":"a","url":"res/world/role/dust","groupID":"monster",
    "life":40,"attack":1,"defence":0,"isAttack":1,"isBeAttacked":1}})";

// Plays one level through the same EnterGameLevel that a game calls, with its files written to
// storage and its frames driven by hand. The order matters: first overwrite files or set hero,
// characters and changes, then Enter, then wait with Begins or Until, and look up objects last.
// Nothing moves between two calls of Step.
class Level {
 public:
  // The default files are written here, before any Enter, so a test may replace them with another
  // Write. Both music hooks end in one list, which keeps the order of starts and stops.
  Level() {
    OpenScreen(ground_, driver_);
    Write("role/dust", kRole);
    Write("scene/yard", kYard);
    fights.world.PlayMusic = [this](const std::string& file) { music.push_back(file); };
    fights.world.StopMusic = [this] { music.push_back("stop"); };
  }
  // The body of a destructor runs while the members still live, so the scene is emptied while the
  // game, the screen and the music list that its hooks write to are there.
  ~Level() { fights.world.Empty(); }

  // The name is the part in the middle: "role/dust" becomes res/world/role/dust/data.
  void Write(const std::string& name, std::string_view data) {
    WriteFile("res/world/" + name + "/data", data);
  }
  // For files that are not called data, such as pictures; the path is taken whole.
  void WriteFile(const std::string& path, std::string_view data) {
    ground_.files.storage().Write(path, data);
  }
  // {monster, event, …} of the level; `more` of its other keys.
  void Enter(std::string_view gameLevel, std::string_view more = "{}",
             std::string_view classes = kClasses) {
    // `more` is the base and the other parts are set on it, so a gameLevel or monsters key inside
    // `more` would be replaced. Its own keys end up beside gameLevel, not within it.
    Value level = base::ParseJson(more);
    level.Set("gameLevel", base::ParseJson(gameLevel));
    // Set is called on a copy of the inner value, yet it has to reach the record held by `level`,
    // because `level` is what is written below. Each level entered this way plays in the yard
    // first.
    Value(level["gameLevel"]).Set("scene", Value::Record({{"id", "yard"}}));
    level.Set("monsters", base::ParseJson(classes));
    // The level passes through text and is parsed again by the game, so numbers and strings arrive
    // as they would from a real file.
    Write("gamelevel/test", *base::WriteJson(level));
    Enter();
  }
  // As it is written.
  void Enter() {
    // Clears the word of an earlier entry, or Begins could take an old "enter" for the new one. It
    // has to come before the call, since a refusal may be told while the call is still running.
    result = "";
    // The id "1" here is the hero whom the scene knows as "uid_1", and his life of 90 is what the
    // first test reads back as the starting value. Members set after this line no longer count for
    // this entry.
    fights.EnterGameLevel({.level = "test",
                           .hero = {.id = "1", .url = hero, .attack = 5, .defence = 1, .life = 90},
                           .brief = {.rules = {.characters = characters}, .changes = changes}},
                          [this](const std::string& told) { result = told; });
  }
  // Workers are settled ahead of each frame, so that a frame finds their results and the tests do
  // not hang on the speed of threads.
  void Step(int frames = 1) {
    for (; frames > 0; --frames) {
      driver_.time.workers.Settle();
      driver_.Step();
    }
  }
  // Asks before the first frame, so a condition that already holds costs none. After 600 frames it
  // gives up and returns false, which turns a level that hangs into a failed test. `done` is
  // called again for the return value and should therefore change nothing.
  template <class Done>
  bool Until(Done done) {
    for (int frames = 0; frames < 600 && !done(); ++frames) Step();
    return done();
  }
  // `result` keeps the latest word, so "enter" must still stand when a frame has ended. A level
  // that answers "unreadable" instead runs through the 600 frames and gives false.
  bool Begins() {
    return Until([this] { return result == "enter"; });
  }
  // Null while nobody of that id is in the scene. Objects leave during frames, so tests ask again
  // after a Step instead of keeping the pointer.
  SceneObject* Find(const std::string& id) { return fights.world.scene.GetObject<SceneObject>(id); }
  void Key(int code) { driver_.Key(code); }
  // A name that is not on the screen counts as not shown; of several with the same name the first
  // decides.
  bool ShowsButton(std::string_view name) const {
    const auto found = driver_.Find(name);
    return !found.empty() && found.front().visible;
  }
  // The current game is dereferenced without a check, so a level must have been entered before.
  stage::GameCopyBase& stage() { return *fights.currentGame(); }

  // Name of the hero's role, used as his url; "dust" is the role that the constructor writes.
  std::string hero = "dust";
  Value characters;  // of the server; none: those of the files
  Value changes;     // what it lays over the level
  // The last word the level told: empty until it speaks, "enter" when it begins, "wid" when won,
  // "faled" when lost, or the reason why it could not be played. Tests compare these spellings
  // letter by letter.
  std::string result;
  // What was played, in order, with "stop" standing for each call of StopMusic.
  std::vector<std::string> music;

 private:
  // The order of declaration is the order of construction: the ground needs the driver and the
  // folder, the game needs the ground, and the maker needs the game. Destruction runs backwards,
  // so each outlives what was built on it.
  Temporary folder_;
  platform::app::Driver driver_;
  core::Ground ground_{driver_.app, NewPlayerIn(folder_)};
  core::GameManager game_{ground_};
  ui::SLUIMaker maker_{game_};

 public:
  // Declared after the private members because it is built from two of them; moving it up to the
  // other public ones would hand it objects not yet constructed.
  stage::MainWorldFun fights{game_, maker_};
};

// m1 is there from the start, as its showType is "now"; m2 has none and waits until the clearing
// of w1 shows it. Clearing w2 orders both a win and, with a longer delay, a defeat, so the level
// must settle for one. The death of the hero loses at once.
constexpr char kTwoWaves[] = R"({
    "monster":[{"id":"m1","className":{"mode":0,"idArr":["a"]},"showType":"now","x":100,"areaID":"w1"},
               {"id":"m2","className":{"mode":0,"idArr":["a"]},"x":300,"areaID":"w2"}],
    "event":[{"type":"areaClear","areaID":"w1","action":[{"type":"showObject","id":"m2"}]},
             {"type":"areaClear","areaID":"w2","action":[{"type":"win","delay":3},{"type":"failed","delay":5}]},
             {"type":"die","action":[{"type":"failed"}]}]})";

// Follows one level from start to finish: the first wave, the second that its fall calls, the
// victory, and the report made of it.
TEST(Level, WavesFollowEachOtherUntilItIsWon) {
  Level level;
  // The start list asks for values as the fight begins, the end list for those at its close.
  // Answers come back in the order asked, so the indices used below depend on these lists.
  level.Enter(kTwoWaves, R"({"returnData":{"start":[{"type":1,"key":"life"}],
                                           "end":[{"type":2,"id":"m1","key":"life"},
                                                  {"type":0,"key":"win"},{"type":0,"key":"difDegree"},
                                                  {"type":0,"key":"overType"},{"type":0,"key":"exp"},
                                                  {"type":0,"key":"paramLife"},
                                                  {"type":0,"key":"minMonsterLife"},
                                                  {"type":0,"key":"maxMonsterLife"}]}})");
  ASSERT_TRUE(level.Begins());
  EXPECT_EQ(level.Find("uid_1")->place(), (world::Vector{5, 0, 0}));
  ASSERT_TRUE(level.Find("m1"));
  EXPECT_FALSE(level.Find("m2"));
  level.Find("m1")->SetDie();
  // Waits for the role as well as the object, since m2 can be in the scene before he has his role.
  ASSERT_TRUE(level.Until([&] { return level.Find("m2") && level.Find("m2")->role(); }));
  EXPECT_FALSE(level.Find("m1"));
  // With 1 life left of 90 the warning must show; winning has to take it away, though his life is
  // as low as before.
  level.Find("uid_1")->SetLife(1);
  EXPECT_GT(level.Find("uid_1")->hongxue(), 0);
  level.Find("m2")->SetDie();
  ASSERT_TRUE(level.Until([&] { return level.result == "wid"; }));
  EXPECT_EQ(level.Find("uid_1")->hongxue(), 0) << "the warning ends with the fight";
  level.Step(10);
  EXPECT_EQ(level.result, "wid");  // the first outcome stands
  const Value result = level.stage().GetFightResult();
  EXPECT_EQ(result["win"].toInt(), 1);
  EXPECT_EQ(result["returnData"]["start"][0]["value"].toInt(), 90);
  const Value& end = result["returnData"]["end"];
  EXPECT_EQ(end[0]["value"].toInt(), 0);  // he is gone
  EXPECT_EQ(end[1]["value"].toInt(), 1);
  // Expected values of end[2] to end[7]: difDegree, overType, exp and paramLife are 0, and the
  // smallest and greatest monster life are both 40, from the one class.
  const double more[] = {0, 0, 0, 0, 40, 40};
  for (std::size_t i = 0; i < std::size(more); ++i) {
    EXPECT_TRUE(end[i + 2]["value"].same(more[i])) << end[i + 2]["key"].toText();
  }
}

// 7 is "7", and true is 1, whoever has written them.
TEST(Level, MeansTheSameHoweverItIsWritten) {
  // Each text is the beginning of an event and stops after a comma, so the action can be joined on
  // below. The events write the id as the number 7, while the tables have the key "7".
  for (const char* event : {R"({"type":"static","staticTimeID":7,"static":true,)",
                            R"({"type":"sceneArea","sceneAreaID":7,"in":true,)"}) {
    Level level;
    // Both the time and the area are started in each round, but the level listens for one of them,
    // so the win shows that this event found its entry.
    level.Enter(std::string(R"({"event":[{"type":"gameInit","action":[
                    {"type":"addStaticTime","id":7},{"type":"addSceneArea","id":7}]},)") +
                    event + R"("action":[{"type":"win"}]}]})",
                R"({"staticTime":{"7":{"time":3}},"sceneArea":{"7":{"time":3}}})");
    ASSERT_TRUE(level.Begins()) << event;
    EXPECT_TRUE(level.Until([&] { return level.result == "wid"; })) << event;
  }
  // The same rule for placements: the change names the number 7, the file the text "7". They must
  // meet in a single placement whose x is 300 and no longer 100, instead of standing side by side
  // as two.
  Level level;
  level.changes = base::ParseJson(R"({"gameLevel":{"monster":[
      {"id":7,"className":{"mode":0,"idArr":["a"]},"showType":"now","x":300}]}})");
  level.Enter(R"({"monster":[
      {"id":"7","className":{"mode":0,"idArr":["a"]},"showType":"now","x":100}]})");
  ASSERT_TRUE(level.Begins());
  EXPECT_EQ(level.stage().placements.all().size(), 1);
  EXPECT_EQ(level.Find("7")->x(), 300);
}

// An area is cleared by the fall of those who count for it, and each case differs in who that is.
// `fall` lists them in the order they are struck down; the win may come after the last and not
// before.
TEST(Level, AnAreaIsClearWhoeverFallsLast) {
  // Hides the outer classes of the same name: this test needs a prop beside the fighter, and the
  // crate is given no life.
  constexpr char kClasses[] = R"({
      "a":{"id":"a","url":"res/world/role/dust","groupID":"monster","life":40,"isBeAttacked":1},
      "crate":{"id":"crate","url":"res/world/role/dust","type":"PropObject"}})";
  // `area` is either empty or a key with its comma, ready to be put into the event. A coin outside
  // any area does not delay the win, while a crate with the areaID does. The copy goes by its own
  // name, m1_dynamic_0. In the last case 7 carries clearArea, so his fall is enough though 8 still
  // stands.
  const struct {
    const char *what, *monster, *area;
    std::vector<std::string> fall;
  } cases[] = {
      {"a coin that nobody took",
       R"({"id":"m1","className":{"mode":0,"idArr":["a"]},"showType":"now"},
          {"id":"coin","className":{"mode":0,"idArr":["crate"]},"showType":"now"})",
       "",
       {"m1"}},
      {"a crate that belongs there",
       R"({"id":"m1","className":{"mode":0,"idArr":["a"]},"showType":"now","areaID":"yard"},
          {"id":"crate","className":{"mode":0,"idArr":["crate"]},"showType":"now","areaID":"yard"})",
       R"("areaID":"yard",)",
       {"m1", "crate"}},
      {"a copy",
       R"({"id":"m1","className":{"mode":0,"idArr":["a"]},"showType":"now","areaID":"yard","dynamic":1})",
       R"("areaID":"yard",)",
       {"m1_dynamic_0"}},
      {"numbers as ids",
       R"({"id":7,"className":{"mode":0,"idArr":["a"]},"showType":"now","areaID":2,"clearArea":1},
          {"id":8,"className":{"mode":0,"idArr":["a"]},"showType":"now","areaID":2})",
       R"("areaID":2,)",
       {"7"}}};
  for (const auto& [what, monster, area, fall] : cases) {
    Level level;
    // The delay is a word where a number belongs; the win has to come all the same.
    level.Enter(std::string(R"({"monster":[)") + monster + R"(],"event":[{"type":"areaClear",)" +
                    area + R"("action":[{"type":"win","delay":"soon"}]}]})",
                "{}", kClasses);
    ASSERT_TRUE(level.Begins()) << what;
    for (const std::string& id : fall) {
      // Checked before each blow: in the case of the crate, the fall of m1 must leave the level
      // running, or the second round finds "wid" here.
      EXPECT_EQ(level.result, "enter") << what;
      ASSERT_TRUE(level.Find(id)) << what;
      // Holds on to the fighter after the scene has let him go, so that valid() can still be asked
      // of him below.
      const base::Ref<SceneObject> fighter(level.Find(id));
      // The blow is an action of the level, the same kind of record its events carry, so the fall
      // takes the path of a scripted one and not that of SetDie.
      const Value blow =
          Value::Record({{"type", "lifechange"}, {"id", id}, {"lifeType", 2}, {"param", -1}});
      level.stage().DoAction(blow, {});
      level.Until([&] { return !fighter->valid(); });
    }
    EXPECT_TRUE(level.Until([&] { return level.result == "wid"; })) << what;
  }
}

// The two rounds differ in aiValid alone. Without it the monster does not bar the way on, with it
// he does; the search for the nearest enemy must find him both times.
TEST(Level, WhatOnlyRollsPastHoldsNobodyUp) {
  for (const bool isOpponent : {false, true}) {
    Level level;
    Value classes = base::ParseJson(kClasses);
    // Set on a copy, but meant for `classes`, which is written out as text below. They are parsed
    // anew in each round, so nothing carries over.
    Value(classes["a"]).Set("aiValid", isOpponent);
    level.Enter(
        R"({"monster":[{"id":"m1","className":{"mode":0,"idArr":["a"]},"showType":"now","x":300}],
                    "event":[{"type":"gameInit","action":[{"type":"addSceneArea","id":"on"}]}]})",
        R"({"sceneArea":{"on":{"minX":900}}})", *base::WriteJson(classes));
    ASSERT_TRUE(level.Begins());
    // The way on is the area "on", which begins at x 900. It is there when the monster does not
    // count as an opponent, and withheld when he does.
    EXPECT_EQ(level.stage().WayOn().has_value(), !isOpponent);
    EXPECT_TRUE(control::NearestEnemy(*level.stage().hero())) << "blows find both";
  }
}

// Where it cannot be read, or ends in the middle of a fight.
TEST(Level, WithoutItsSceneThePlayerIsLedHome) {
  // Each scene fails in its own way: an empty file, a kind of light that does not exist, and a
  // misspelt camera class. The message beside it is compared whole, so a change of wording in the
  // loader shows up here.
  const std::pair<const char*, const char*> scenes[] = {
      {"", "scene: res/world/scene/yard has no description"},
      {R"({"terrian":{},"light":[{"type":"torch"}]})",
       "scene res/world/scene/yard: 没有对应的光源类型:torch"},
      {R"({"terrian":{},"camera":{"class":"CameraFihgt"}})",
       "scene res/world/scene/yard: unknown camera typeCameraFihgt"}};
  for (const auto& [scene, told] : scenes) {
    const ReportedErrors errors;
    Level level;
    level.Write("scene/yard", scene);
    level.Enter("{}");
    EXPECT_TRUE(level.Until([&] { return level.result == "unreadable"; })) << told;
    // Comparing the whole list also proves that the trouble is reported once and draws no further
    // errors after it.
    EXPECT_EQ(errors.texts, std::vector<std::string>{told});
  }
  // Here the yard itself loads well, and the scene that the first event changes to has no file.
  // The outcome must be the same word as for a broken first scene.
  const ReportedErrors errors;
  Level level;
  level.Enter(
      R"({"event":[{"type":"gameInit","action":[{"type":"setMap","className":"nowhere"}]}]})");
  EXPECT_TRUE(level.Until([&] { return level.result == "unreadable"; }));
}

// The level moves from the yard to the cave as it starts. On arrival the cave puts up the line
// again and then asks for the cave once more, which would go round without end if nobody refused
// it.
TEST(Level, GoesOnInAnotherSceneWithItsMusicAndItsLines) {
  Level level;
  level.Write("scene/cave",
              R"({"terrian":{},"camera":{"class":"none"},"master":{"x":40},"music":"b.mp3"})");
  level.Enter(R"({"event":[
      {"type":"gameInit","action":[{"type":"addSceneLine","id":"gate"},{"type":"setMap","className":"cave"}]},
      {"type":"setMap","className":"cave","action":[{"type":"addSceneLine","id":"gate"},
                                                 {"type":"setMap","className":"cave"}]}]})",
              R"({"sceneStop":{"gate":{"type":"x","param":90,"stop":1}}})");
  const ReportedErrors errors;
  ASSERT_TRUE(level.Begins());
  // Bound before the change of scene and read after it, so the test also relies on the hero being
  // the same object in both.
  const SceneObject& hero = *level.Find("uid_1");
  // 40 is the master's x in the cave; in the yard it was 5, so this tells that the change is done.
  ASSERT_TRUE(level.Until([&] { return hero.x() == 40; }));
  // Time for a second round to show itself; the list below still has to hold one message.
  level.Step(30);
  EXPECT_EQ(errors.texts,
            std::vector<std::string>{"level: the scene cave leads back to itself at once"});
  EXPECT_TRUE(level.fights.world.scene.running());
  EXPECT_TRUE(level.music.back().ends_with("b.mp3")) << level.music.back();
  // The line stops at x 90. A jump from 40 to 200 crosses it and is refused whole: he stays at 40
  // and is not put down at 90.
  level.Find("uid_1")->SetPosition({200, 0, 0});
  EXPECT_EQ(hero.x(), 40) << "the line holds him here, too";
}

// The yard is rewritten with a fighting camera, since the usual one has the class "none" and would
// film nothing.
TEST(Level, IsFilmedFromItsHeroWhereverTheLastOneEnded) {
  Level level;
  level.Write("scene/yard", R"({"terrian":{},"camera":{"class":"CameraFight"},"master":{"x":5}})");
  // Stands for the place where an earlier fight left the camera; it must not be the starting point
  // of this one.
  level.fights.world.view->camera()->SetPosition({9000, 0, 9000});
  level.Enter("{}", R"({"xNoRetreat":1,"zNoRetreat":1})");
  ASSERT_TRUE(level.Begins());
  const auto& camera = *level.fights.world.scene.camera();
  // The hero starts at x 5 and z 0, so a camera that has come to him lies below both, far from the
  // 9000 it was given.
  EXPECT_LT(camera.position().x, 5);
  EXPECT_LT(camera.position().z, 0);
  EXPECT_TRUE(camera.xNoRetreat && camera.zNoRetreat);
}

// The road is ordered while the level is still loading, when the progress bar hides, and must not
// be lost when play begins. On the way the player's input is off; at the end, exactly x 900, the
// win follows and the input is on again.
TEST(Level, ARoadThatBeginsWhileItLoadsIsWalkedToItsEnd) {
  Level level;
  level.Enter(R"({"event":[{"type":"processBarHide","action":[
      {"type":"setRoad","id":"uid","action":"run","road":[{"x":900}],"overAction":[{"type":"win"}]}]}]})");
  ASSERT_TRUE(level.Begins());
  EXPECT_FALSE(level.Find("uid_1")->input()->isActive());
  ASSERT_TRUE(level.Until([&] { return level.result == "wid"; }));
  EXPECT_EQ(level.Find("uid_1")->x(), 900);
  EXPECT_TRUE(level.Find("uid_1")->input()->isActive());
}

// The skill is the brawler's.
TEST(Level, WhoHasNotLearntToJumpCanRunARace) {
  // The hero of these tests is ordered without the skill to jump. The fighting input therefore
  // hides the button, while the running input shows it regardless.
  const std::pair<const char*, bool> cases[] = {{"GameUserInputDeviceFight2D", false},
                                                {"GameUserInputDeviceParkour", true}};
  for (const auto& [input, jumps] : cases) {
    Level level;
    level.Enter("{}", std::string(R"({"userInput":")") + input + "\"}");
    ASSERT_TRUE(level.Begins());
    EXPECT_EQ(level.ShowsButton("jump"), jumps) << input;
  }
}

// The win comes from the catching input and not from an action of the level, whose win event is
// used in the opposite direction: it reacts by removing m1, which proves that it was told.
TEST(Level, IsWonWhenAllSitInTheirJail) {
  Level level;
  level.Enter(R"({
      "monster":[{"id":"m1","className":{"mode":0,"idArr":["a"]},"showType":"now","x":100}],
      "event":[{"type":"win","action":[{"type":"removeObject","id":"m1"}]}]})",
              R"({"userInput":"GameUserInputCatch","prisons":[[0,200,-50,50]]})");
  ASSERT_TRUE(level.Begins());
  SceneObject& enemy = *level.Find("m1");
  SceneObject& hero = *level.Find("uid_1");
  // A catch has two sides, the catcher's link and the caught one's state. Both are set by hand,
  // since no grab is played out here. m1 stands at x 100, between the 0 and 200 that the prison
  // begins with.
  hero.catchSlave = &enemy;
  enemy.BeCatch(hero, {});
  level.Key('I');
  // Announces the throw as the change of action would, so the test need not wait for an animation
  // to reach it.
  enemy.Dispatch(WorldEvent::CHANGE_ACTION, Value::Record({{"newAction", "pickUpThrow_1"}}));
  EXPECT_TRUE(level.Until([&] { return level.result == "wid"; }));
  EXPECT_TRUE(level.stage().win);
  EXPECT_FALSE(level.Find("m1")) << "the level heard of it, too";
}

// The die event of the two waves carries a defeat without delay, and it must fire while opponents
// are still about.
TEST(Level, TheFallOfTheHeroLosesIt) {
  Level level;
  level.Enter(kTwoWaves);
  ASSERT_TRUE(level.Begins());
  level.Find("uid_1")->SetDie();
  EXPECT_TRUE(level.Until([&] { return level.result == "faled"; }));
}

// A level may be a script class instead of a record: GetGameInfo gives its data and Init hooks up
// its listeners. This one never returns from either event. It is cut off at the first, GAME_READY,
// and is left out at DIE, so there is one error and not two, while the level's own die event still
// loses the fight.
TEST(Level, GoesOnWhenItsScriptNeverEnds) {
  Level level;
  level.Write("gamelevel/test", R"(class Endless {
    function gameClass() { return ""; }
    function GetGameInfo() {
      return {gameLevel: {scene: {id: "yard"}, event: [{type: "die", action: [{type: "failed"}]}]}};
    }
    function Init(stage) {
      stage.addEventListener(WorldEvent.GAME_READY, wait);
      stage.addEventListener(WorldEvent.DIE, wait);
    }
    function wait(event) { while (true) { } }
  })");
  const ReportedErrors errors;
  // The form without arguments, because the other would write a record over the script.
  level.Enter();
  ASSERT_TRUE(level.Begins());
  level.Find("uid_1")->SetDie();
  EXPECT_TRUE(level.Until([&] { return level.result == "faled"; }));
  EXPECT_EQ(
      errors.texts,
      std::vector<std::string>{
          "script Endless.wait, line 10: the script runs too long; Endless is not called again"});
}

// Leaves after 0, 2, 4 and so on up to 58 frames, 30 rounds in the same Level, so the exits fall
// at different points of loading and fighting. Whatever one round leaves behind shows in the
// counts of that round.
TEST(Level, MayBeLeftAtAnyMoment) {
  Level level;
  // Counted before the first entry, which makes it the measure that each exit has to return to.
  const auto nodes = [&] { return level.fights.world.view->scene->children().size(); };
  const std::size_t before = nodes();
  for (int frames = 0; frames < 60; frames += 2) {
    level.Enter(kTwoWaves);
    level.Step(frames);
    // Every second round, those of 0, 4, 8 frames and so on, is paused first: leaving must not
    // wait for a scene that stands still.
    if (frames % 4 == 0) level.fights.world.scene.Pause();
    bool left = false;
    level.fights.ExitGameLevel([&] { left = true; });
    ASSERT_TRUE(level.Until([&] { return left; })) << frames;
    // Three kinds of leftovers are looked for: objects in the scene, nodes in the view, and calls
    // still waiting for their time.
    EXPECT_EQ(level.fights.world.scene.count(), 0u) << frames;
    EXPECT_EQ(nodes(), before) << frames;
    EXPECT_EQ(level.fights.world.delay.count(), 0) << frames;
  }
}

// Listeners run in the middle of ShowObject and RemoveObject. Here they take away the very
// placement that is being handled, so neither may count on it still being there after it has told
// them.
TEST(Level, WhoeverHearsOfAnOpponentMaySendHimAway) {
  Level level;
  level.Enter(R"({"monster":[{"id":"one","className":{"mode":0,"idArr":["a"]},"x":100},
      {"id":"many","dynamic":1,"className":{"mode":0,"idArr":["a"]},"x":200}]})");
  ASSERT_TRUE(level.Begins());
  stage::Placements& placements = level.stage().placements;
  auto coming = level.stage().Listen(WorldEvent::ACTIVE_MONSTER, [&](base::Event& event) {
    placements.RemoveObject(event.data.toText());
  });
  for (const char* id : {"one", "many"}) {
    // Returns the id under which the opponent is shown; for "many", which is dynamic, that is the
    // name of the new copy and not of the placement.
    const std::string shown = placements.ShowObject(id, {.x = 50});
    level.Step(10);
    EXPECT_FALSE(level.Find(shown)) << shown;
  }
  // Without this the listener would also send away the next copy, which has to appear for the
  // second half.
  coming.Cancel();
  const std::string copy = placements.ShowObject("many");
  ASSERT_TRUE(level.Until([&] { return level.Find(copy) != nullptr; }));
  // The removal below releases the copy, and this listener then asks for the same removal again
  // from within. It has to end there and not go round.
  const auto going = level.Find(copy)->Listen(WorldEvent::RELEASE,
                                              [&](base::Event&) { placements.RemoveObject(copy); });
  placements.RemoveObject(copy);
  EXPECT_FALSE(level.Find(copy));
}

// Placements without an id, with a number, and with an empty one that is also a boss. Whether they
// are shown is not asked; the point is that cleaning up finds its way through all three.
TEST(Level, IsLeftWhateverItsPlacementsAreCalled) {
  for (const char* id : {"", R"("id":7,)", R"("id":"","isBoss":1,)"}) {
    Level level;
    level.Enter(std::string(R"({"monster":[{)") + id +
                R"("className":{"mode":0,"idArr":["a"]},"showType":"now","x":100}]})");
    level.Step(30);
    bool left = false;
    level.fights.ExitGameLevel([&] { left = true; });
    EXPECT_TRUE(level.Until([&] { return left; })) << id;
  }
}

// Two films are ordered in one list. The second starts when the first ends, and GAME_READY holds
// back until both are over.
TEST(Level, CutScenesFollowEachOtherAndTheMusicGoesOn) {
  Level level;
  std::vector<std::string> played;
  std::function<void()> end;
  // Plays the part of the projector: it notes the film, keeps the call that reports its end, and
  // answers true, meaning that the film is taken on. A film then lasts until the test calls end().
  level.fights.desk.PlayScript = [&](const std::string& url, bool, std::function<void()> done) {
    played.push_back(url.substr(url.rfind('/') + 1));
    end = std::move(done);
    return true;
  };
  level.Enter(R"({"event":[{"type":"gameInit","action":[{"type":"script","url":"one","id":"1"},
                                                         {"type":"script","url":"two","id":"2"}]}]})");
  ASSERT_TRUE(level.Begins());
  bool ready = false;
  level.stage().Listen(WorldEvent::GAME_READY, [&](base::Event&) { ready = true; });
  EXPECT_EQ(played, std::vector<std::string>{"one"});
  end();
  // Checked with no frame in between: the second film begins within the call that ends the first,
  // so the stage is still in a script and the music still silent.
  EXPECT_EQ(played, (std::vector<std::string>{"one", "two"}));
  EXPECT_TRUE(level.stage().isInScript());
  EXPECT_EQ(level.music.back(), "stop");
  EXPECT_FALSE(ready);
  end();
  EXPECT_FALSE(level.stage().isInScript());
  EXPECT_EQ(level.music.back(), "");  // the same music, from where it was
  EXPECT_TRUE(ready);
}

// PlayScript is left unset here. The win hangs on the end of film 2, so both films must count as
// over although neither was shown.
TEST(Level, GoesOnWhenAFilmIsMissing) {
  Level level;  // which has no projector, either
  level.Enter(R"({"event":[
      {"type":"gameInit","action":[{"type":"script","url":"lost","id":"1"},{"type":"script","url":"lost","id":"2"}]},
      {"type":"playScriptOver","scriptID":"2","action":[{"type":"win"}]}]})");
  ASSERT_TRUE(level.Begins());
  EXPECT_TRUE(level.Until([&] { return level.result == "wid"; }));
  EXPECT_FALSE(level.stage().isInScript());
}

// Whichever of both a list names first.
TEST(Level, AFilmIsSeenBeforeTheResult) {
  // A win that stands first in the list could close the level before the film is asked for; both
  // orders have to give the same course.
  for (const char* actions : {R"([{"type":"script","url":"end"},{"type":"win"}])",
                              R"([{"type":"win"},{"type":"script","url":"end"}])"}) {
    Level level;
    std::function<void()> end;
    level.fights.desk.PlayScript = [&](const std::string&, bool, std::function<void()> done) {
      end = std::move(done);
      return true;
    };
    level.Enter(std::string(R"({"event":[{"type":"die","action":)") + actions + "}]}");
    ASSERT_TRUE(level.Begins());
    level.Find("uid_1")->SetDie();
    // `end` is filled when the film is asked for, so this waits for its beginning.
    ASSERT_TRUE(level.Until([&] { return bool(end); })) << actions;
    // Sixty frames with the film still running: the win is held back. It is then told within end()
    // itself, as the check after it takes no further step.
    level.Step(60);
    EXPECT_EQ(level.result, "enter") << actions;
    end();
    EXPECT_EQ(level.result, "wid") << actions;
  }
}

// Mode 0 wants every condition, mode 1 any of them, and mode 2 a number of them. Of the names
// below, "alive" holds with a life of 90, "hurt" does not, and "same" compares with a value that
// is itself looked up.
TEST(Level, ConditionsAreJoinedAsTheirGroupSays) {
  Level level;
  level.Enter("{}", R"({"conditions":{
      "alive":{"type":"playerAttri","param":"uid","attri":"life","op":">","value":0},
      "hurt":{"type":"playerAttri","param":"uid","attri":"life","op":"<","value":50},
      "same":{"type":"cutlife","op":"==","value":{"type":"score"}},
      "killed":{"type":"dietimes","param":"m1","op":"==","value":0},
      "angry":{"type":"playerAttri","param":"uid","attri":"actionParam.rage","op":"==","value":3},
      "free":{"type":"playerAttri","param":"uid","attri":"playerControlMove","op":"==","value":0},
      "open":{"type":"playerAttri","param":"uid","attri":"isBreakOff","op":"==","value":1},
      "stands":{"type":"playerAttri","param":"uid","attri":"beThrow","op":"==","value":0},
      "empty":{"type":"playerAttri","param":"uid","attri":"wushuangValue","op":"==","value":0}}})");
  ASSERT_TRUE(level.Begins());
  // Set once play has begun; "angry" reads it back through the dotted name actionParam.rage.
  level.Find("uid_1")->SetActionParam("rage", 3);
  // With mode 2 and num 2, "alive" and "same" make two, which is enough; naming "hurt" in `list`
  // spoils it, though the count is the same. With numType 1 the two that hold are too many for a
  // num of 1. A group without a mode does not hold, even if its condition does.
  const std::pair<const char*, bool> cases[] = {
      {R"({"mode":0,"condition":["alive","same"]})", true},
      {R"({"mode":0,"condition":["alive","hurt"]})", false},
      {R"({"mode":1,"condition":["hurt","alive"]})", true},
      {R"({"mode":0,"condition":["killed"]})", false},  // who never died has no count
      {R"({"mode":0,"condition":["angry","free","open","stands","empty"]})", true},
      {R"({"mode":2,"num":2,"condition":["alive","hurt","same"]})", true},
      {R"({"mode":2,"num":2,"list":["hurt"],"condition":["alive","hurt","same"]})", false},
      {R"({"mode":2,"num":1,"numType":1,"condition":["alive","same"]})", false},
      {R"({"condition":["alive"]})", false}};
  stage::EventContext context;
  context.uid = "uid_1";
  for (const auto& [group, holds] : cases) {
    const auto asked = base::Read<writing::ConditionGroup>(base::ParseJson(group));
    EXPECT_EQ(level.stage().events.CheckCondition(asked, context), holds) << group;
  }
}

// These refusals are told before EnterGameLevel returns, so the results are read without a single
// frame.
TEST(Level, OneThatCannotBePlayedSaysSo) {
  const std::pair<const char*, const char*> cases[] = {
      {R"({"versionLimitMin":"9.9"})", "versionlow"},
      {R"({"versionLimitMax":"0.1"})", "versionup"}};
  for (const auto& [more, told] : cases) {
    Level level;
    level.Enter("{}", more);
    EXPECT_EQ(level.result, told);
  }
  const ReportedErrors errors;
  Level level;
  // Called directly, because Enter would first write a file for the level. This one is to have
  // none.
  level.fights.EnterGameLevel({.level = "nowhere"},
                              [&](const std::string& told) { level.result = told; });
  EXPECT_EQ(level.result, "unreadable");
  EXPECT_EQ(errors.texts,
            std::vector<std::string>{"level: res/world/gamelevel/nowhere has no description"});
}

// One file that cannot be read takes all away, and the fight begins.
TEST(Level, FightersMirrorWhatTheirLevelNames) {
  using platform::draw3d::Method;
  // `own` is what the class says for itself. Its envmap of 1 takes up the level's picture with the
  // mask, 0 declines it, and a picture and method of its own give the plain kind even with 0. In
  // the last case the mask does not exist, and the fighter mirrors nothing at all, not even
  // without a mask.
  const struct {
    const char *mask, *own;
    std::vector<Method::Kind> mirrors;
  } cases[] = {{"mask.png", R"("envmap":1)", {Method::Kind::FresnelEnvironmentMap}},
               {"mask.png", R"("envmap":0)", {}},
               {"mask.png",
                R"("envmap":0,"diffuseTexture":"sky.png","diffuseTextureMethod":"EnvMapMethod")",
                {Method::Kind::EnvironmentMap}},
               {"lost.png", R"("envmap":1,"diffuseTexture":"sky.png")", {}}};
  // One small picture serves as both sky and mask, since the test asks which methods are set and
  // not how they look. lost.png is left unwritten.
  const auto png = platform::draw2d::EncodePng(platform::draw2d::Bitmap(4, 4));
  for (const auto& [mask, own, mirrors] : cases) {
    const ReportedErrors errors;
    Level level;
    for (const char* name : {"sky.png", "mask.png"}) {
      level.WriteFile(std::string("res/world/gamelevel/test/") + name, png->view());
    }
    level.Enter(
        R"({"monster":[{"id":"m1","className":{"mode":0,"idArr":["a"]},"showType":"now"}]})",
        R"({"diffuseTexture":"sky.png","diffuseTextureMask":")" + std::string(mask) + "\"}",
        R"({"a":{"id":"a","life":40,"url":"res/world/role/grunt",)" + std::string(own) + "}}");
    ASSERT_TRUE(level.Begins()) << own;
    std::vector<Method::Kind> found;
    for (const auto& method : level.Find("m1")->bodyList()[0]->material->colorMethods()) {
      // Keeps the kinds from EnvironmentMap upwards and drops the rest, so it depends on the order
      // of the enum: a mirroring kind placed before that one would go unnoticed.
      if (method->kind >= Method::Kind::EnvironmentMap) found.push_back(method->kind);
    }
    EXPECT_EQ(found, mirrors) << own;
    // `mask` is a plain pointer; the std::string makes this a comparison of letters and not of
    // addresses.
    EXPECT_EQ(errors.texts.size(), mask == std::string("lost.png") ? 1u : 0u);
  }
}

// Else an opponent without a body would be a victory.
TEST(Level, DoesNotBeginWithoutAFighterButWithoutAProp) {
  // Clearing w1 wins, and m1 is its one opponent. If he were missing for want of a body, the area
  // could pass for clear and the player would win by a broken file.
  constexpr char kFirstWins[] = R"({
      "monster":[{"id":"m1","className":{"mode":0,"idArr":["a"]},"showType":"now","areaID":"w1"}],
      "event":[{"type":"areaClear","areaID":"w1","action":[{"type":"win"}]}]})";
  // Hero and opponent are each given the broken role in turn. An opponent with preload 0 is no
  // exception; a class of type PropObject is, and the level begins without its body.
  const struct {
    const char *hero, *opponent, *told;
  } cases[] = {{"lost", R"("url":"res/world/role/dust")", "unreadable"},
               {"dust", R"("url":"res/world/role/lost")", "unreadable"},
               {"dust", R"("url":"res/world/role/lost","preload":0)", "unreadable"},
               {"dust", R"("url":"res/world/role/lost","type":"PropObject")", "enter"}};
  for (const auto& [hero, opponent, told] : cases) {
    const ReportedErrors errors;
    Level level;
    // The description itself can be read, but the mesh it names is not written, which gives the
    // same single error in each case.
    level.Write("role/lost", R"({"ver":"2.00","mesh":"body.ad3"})");
    level.hero = hero;
    level.Enter(kFirstWins, "{}", R"({"a":{"id":"a","life":40,)" + std::string(opponent) + "}}");
    // Waits for any word, since three of the four cases never say "enter" and Begins would run to
    // its limit.
    EXPECT_TRUE(level.Until([&] { return !level.result.empty(); }));
    EXPECT_EQ(level.result, told) << opponent;
    level.Step(60);
    // Sixty frames later the stage may count as won if the level has said so, and not otherwise.
    EXPECT_EQ(level.stage().win, level.result == "wid") << opponent;
    EXPECT_EQ(errors.texts, std::vector<std::string>{
                                "model: res/world/role/lost: body.ad3 is missing"});
  }
}

// Who wrote it for another server finds his slips in the log.
TEST(Level, WhatItHasTooMuchIsPlayedOnAndTold) {
  Level level;
  std::string log;
  level.fights.world.trace = [&](const std::string& line) { log += line + "\n"; };
  // Both acts that have the key get the misspelling, and the file is replaced before Enter reads
  // it.
  level.Write("role/dust", base::ReplaceAll(kRole, "playerMove", "playerMoov"));
  // The second source of slips: fighters that come with the order and not from a file. Their notes
  // name the character instead of a path.
  level.characters = base::ParseJson(R"({"coward":{"ver":"1.4","char":{"char0":{}},"braev":1}})");
  level.Enter(R"({"monster":[{"id":"m","className":{"mode":0,"idArr":["a"]},"showType":"now","bravry":1}],
                  "event":[{"type":"gameInit","action":[{"type":"showObject","id":"n"}]}]})");
  ASSERT_TRUE(level.Begins());
  EXPECT_TRUE(level.Find("m"));
  // A note gives the whole way to the key, with the place in each list counted from 0, so the
  // writer can find it.
  EXPECT_NE(log.find("level test: gameLevel.monster.0.bravry: a placement has no \"bravry\"\n"), log.npos);
  EXPECT_NE(log.find("gameLevel.event.0.action.0.id: there is no placement n\n"), log.npos);
  // The search ends at the colon: where the slip lies is fixed by this test, the wording after it
  // is not.
  EXPECT_NE(log.find("res/world/role/dust: baseAct.run.playerMoov: "), log.npos) << log;
  EXPECT_NE(log.find("character coward: braev: "), log.npos) << log;
}

}  // namespace
