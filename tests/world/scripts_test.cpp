// What scripts have in hand of a fight, and what they have not.
#include <gtest/gtest.h>

#include <set>

#include "tests/support/errors.h"
#include "tests/support/fight/world.h"
#include "writing/attributes.h"

namespace {

using base::Value;

// Listens to whatever it is told to, and keeps what it hears.
constexpr char kSpy[] = R"(class Spy {
  var heard = [];
  function on(event) { heard.push(event); if (event.data != null) { event.data.life = 1000; } }
  function find(id) { var scene = SceneManager.getInstance(); return scene.GetObject(id); }
  function listen(id, type) { var one = find(id); one.addEventListener(type, on); }
  function leave(id, type) { var one = find(id); one.removeEventListener(type, on); }
  function hears(id, type) { var one = find(id); return one.hasEventListener(type); }
  function ticks() { var scene = SceneManager.getInstance(); scene.addEventListener(SceneManager.ENTER_FRAME, on); }
  var kept;
  function keep(id) { kept = find(id); }
  function read(name) { return kept[name]; }
  function write(name, value) { kept[name] = value; }
})";

// A world with one spy in it. Tests tell it through its methods what to listen to, and then look
// at what it has heard.
struct Spied : TestWorld {
  base::Ref<script::DY> spy = scripts.New(scripts.LoadFromString(kSpy)->name);
  Value heard() const { return spy->GetProperty("heard", base::kScript); }
};

TEST(Scripts, HearOfABlowWhoItWasAndLeaveTheProgramsOwnRecordAlone) {
  Spied test;
  const auto hero = test.Add("hero", "master", {0, 0, 0});
  const auto grunt = test.Add("grunt", "monster", {50, 0, 0});
  // The same function for the same event is kept once, however often it is added. One blow must
  // give one entry below.
  for (int twice = 0; twice < 2; ++twice) test.spy->call("listen", {"grunt", "HITED"});
  hero->PlayAction("attack0", {.times = 0});
  test.Tick(4);
  ASSERT_EQ(test.heard().size(), 1u);
  const Value event = test.heard()[0];
  EXPECT_EQ(event["type"].text(), "HITED");
  // Objects reach the script in a wrapping. Unwrapped, it must be the very grunt of the scene.
  EXPECT_EQ(event["target"].hostAs<world::SceneObject>(), grunt);
  EXPECT_EQ(event["data"]["attacker"].hostAs<world::SceneObject>(), hero);
  EXPECT_GT(event["data"]["attackPos"]["x"].toNumber(), 0);
  EXPECT_LT(grunt->life(), 100);

  test.spy->call("leave", {"grunt", "HITED"});
  // One removal is enough, though it was added twice.
  EXPECT_FALSE(test.spy->call("hears", {"grunt", "HITED"}).toBool());
  const Value ours = Value::Record({{"life", 1}});
  test.spy->call("listen", {"grunt", "FUTURESHOWSTATE"});
  grunt->Dispatch(world::WorldEvent::FUTURESHOWSTATE, ours);
  // The spy writes a life of 1000 into whatever data it hears. It sees its own change, but the
  // record that was sent still has 1, so scripts get a copy.
  EXPECT_EQ(test.heard()[1]["data"]["life"].toInt(), 1000);
  EXPECT_EQ(ours["life"].toInt(), 1);
}

TEST(Scripts, HearNothingOnceTheStageIsOver) {
  Spied test;
  const auto hero = test.Add("hero", "master", {0, 0, 0});
  // A weak reference, so that the test can see whether anyone but itself keeps the spy alive.
  const base::Weak<script::DY> spy(test.spy);
  test.spy->call("ticks");
  test.spy->call("listen", {"hero", "SCORE"});
  test.Tick(2);
  EXPECT_EQ(test.heard().size(), 2u);
  test.world.Empty();
  // The scene runs again, so the silence comes from the listeners being gone and not from a scene
  // that stands still.
  test.world.scene.Start();
  test.Tick(2);
  hero->SetScore(1);
  EXPECT_EQ(test.heard().size(), 2u);
  // The test's own reference was the last. A listener left behind in the scene or in the hero
  // would still hold the spy.
  test.spy = {};
  EXPECT_FALSE(spy);  // nobody holds it any longer
}

TEST(Scripts, WithoutEndAreToldOnceWhileTheFightGoesOn) {
  const ReportedErrors errors;
  Spied test;
  const auto tired = test.scripts.Bring(R"(class Tired {
    function Tired() { var scene = SceneManager.getInstance(); scene.addEventListener("scene_frame", think); }
    function think(event) { while (true) {} }
  })");
  // The spy listens to the same event as the tired one. It must hear all five frames, although the
  // other is broken off in the midst of its work.
  test.spy->call("ticks");
  test.Tick(5);
  EXPECT_EQ(test.heard().size(), 5u);
  EXPECT_EQ(errors.texts.size(), 1u);
  test.Add("grunt", "monster", {50, 0, 0});
  test.spy->call("keep", {"grunt"});
  // If the work of one tick grew with the frame rate without end, the next tick would not come
  // back.
  test.spy->call("write", {"frameRate", 1e300});
  test.Tick();  // is soon over
}

TEST(Scripts, ReachNeitherWhatOthersShareNorWhoHasGone) {
  const ReportedErrors errors;
  Spied test;
  const auto grunt = test.Add("grunt", "monster", {50, 0, 0});
  test.spy->call("keep", {"grunt"});
  // What all fighters share reads as nothing, so that one script cannot change it for everybody.
  EXPECT_TRUE(test.spy->call("read", {"totalData"}).isNone());
  test.spy->call("write", {"id", "hero"});
  // The scene finds its objects by id, so a write to it is dropped, while one to life goes
  // through.
  EXPECT_EQ(grunt->id, "grunt");
  test.spy->call("write", {"life", 30});
  EXPECT_EQ(grunt->life(), 30);
  test.world.scene.RemoveObject("grunt");
  // The test still holds the grunt, so the object exists. The write has no effect because he has
  // left the scene.
  test.spy->call("write", {"wushuang", 1});
  EXPECT_EQ(grunt->wushuang(), 0);
}

// Levels, buffers and effects are checked by this list, where no world is at hand.
TEST(Attributes, ThatAWriterMayNameAreThoseOfTheWorld) {
  // Sets, as the order does not matter. They must be equal both ways: a new attribute of the world
  // has to be added to the list, and one that is dropped has to leave it.
  std::set<std::string> listed(std::begin(writing::kAttributes), std::end(writing::kAttributes)), known;
  for (const base::Name& name : world::SceneObject::Properties().names(base::kData)) {
    known.insert(std::string(name.text()));
  }
  EXPECT_EQ(listed, known);
}

}  // namespace
