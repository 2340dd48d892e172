// Walking, pushes, jumps and roads, on flat ground and against walls.
#include <gtest/gtest.h>

#include "base/codec/json.h"
#include "tests/support/errors.h"
#include "tests/support/fight/world.h"

namespace {

using world::WorldEvent;

// Each height is taken after its tick, so the first value is that of the first step and not the
// ground he starts from.
std::vector<double> Heights(TestWorld& test, const world::SceneObject& object, int ticks) {
  std::vector<double> heights;
  for (int i = 0; i < ticks; ++i) {
    test.Tick();
    heights.push_back(object.y());
  }
  return heights;
}

TEST(Movement, WalksToAPointAndStandsReady) {
  TestWorld test;
  const auto hero = test.Add("hero", "master", {});
  hero->speed = 10;
  hero->MoveTo({95, 0, 0});
  test.Tick(8);  // a new action passes two frames in its first tick
  // Eight ticks are nine frames here, at 10 each. The next step would lead to 100, but it is cut
  // off at 95, and only then does he stand ready.
  EXPECT_EQ(hero->x(), 90);
  EXPECT_EQ(hero->action(), "fastRun");
  test.Tick(2);
  EXPECT_EQ(hero->x(), 95);
  EXPECT_EQ(hero->action(), "readySide");
  hero->MoveTo({95, 0, 0});  // a way without length leads nowhere
  test.Tick(2);
  EXPECT_EQ(hero->x(), 95);
}

TEST(Movement, JumpsAsHighAsTheSceneLetsHim) {
  // A leap and the height after each tick, from the first step to the landing.
  struct Case {
    world::Leap leap;
    std::vector<double> heights;
  };
  // The speed falls by 5 before each step: 20 gives steps of 15, 10, 5 and 0, then of -5, -10 and
  // -15, which end on the ground. A stayTime of 3 puts three more ticks at 30 between rising and
  // falling.
  const Case cases[] = {{{.speed = 20}, {15, 25, 30, 30, 25, 15, 0}},
                        {{.speed = 20, .stayTime = 3}, {15, 25, 30, 30, 30, 30, 30, 25, 15, 0}}};
  for (const auto& [leap, heights] : cases) {
    TestWorld test;
    const auto hero = test.Add("hero", "master", {});
    hero->PlayAction("jump");
    test.Tick();
    hero->JumpVec(leap);
    EXPECT_EQ(Heights(test, *hero, int(heights.size())), heights);
    EXPECT_EQ(hero->action(), "jump1");
  }
}

TEST(Movement, APushLosesItsSpeed) {
  TestWorld test;
  const auto hero = test.Add("hero", "master", {});
  // The speed of 10 falls by 2 after each step: 10 + 8 + 6 + 4 + 2 = 30. Then he stands, and must
  // not be drawn backwards by a speed below zero.
  hero->JumpHor(10, 0, 2);
  std::vector<double> places;
  for (int i = 0; i < 7; ++i) {
    test.Tick();
    places.push_back(hero->x());
  }
  EXPECT_EQ(places, (std::vector<double>{10, 18, 24, 28, 30, 30, 30}));
}

TEST(Movement, RoadsEndWithAWord) {
  TestWorld test;
  const auto hero = test.Add("hero", "master", {});
  hero->speed = 20;
  std::string told;
  const auto listening = hero->Listen(WorldEvent::ROAD_MOVE_STOP,
                                      [&](base::Event& event) { told = event.data.toText(); });
  // The second stretch starts where the first one ends, so x must be kept while z grows. The word
  // comes with the id of the walker.
  hero->SetRoad({.points = {{{40, 0, 0}}, {{40, 0, 60}}}});
  test.Tick(20);
  EXPECT_EQ(told, "hero");
  EXPECT_EQ(hero->place(), (common::Vector{40, 0, 60}));
}

TEST(Movement, WallsLetHimSlideAndLinesHoldHim) {
  TestWorld test;
  const auto hero = test.Add("hero", "master", {});
  const auto rock = test.Add("rock", "", {});
  // The ground from x 50 to 70 and z -100 to 100. The straight way to z 40 runs into its side, and
  // the way round is much too long for ten ticks.
  rock->SetHeightArea(world::GroundArea{50, -100, 20, 200});
  hero->speed = 10;
  hero->MoveTo({200, 0, 40});
  test.Tick(10);
  EXPECT_LT(hero->x(), 50);
  EXPECT_GT(hero->z(), 30);  // aside, along the rock

  test.world.map.sceneLineSet.Add("x", {"gate", -30, true});
  std::vector<std::string> lines;
  const auto listening = hero->Listen(
      WorldEvent::SCENE_LINE, [&](base::Event& event) { lines.push_back(event.data.toText()); });
  hero->SetPosition({0, 0, 0});
  hero->MoveTo({-100, 0, 0});
  test.Tick(20);
  // The step from -20 would bring him onto the line at -30, so he stays one step before it.
  EXPECT_EQ(hero->x(), -20);
  // He pushes against the line for many ticks, and it is told once.
  EXPECT_EQ(lines, std::vector<std::string>{"gate"});

  hero->ignoreLine = true;  // as one who was thrown
  hero->SetPosition({-50, 0, 0});
  // This way crosses the line at -30 and also the rock between 50 and 70. One who ignores lines
  // must pass both.
  hero->MoveTo({100, 0, 0});
  test.Tick(20);
  EXPECT_EQ(hero->x(), 100);
}

TEST(Ground, StopMapsLeadWalkersFromTriangleToTriangle) {
  world::ForbiddenArea ground;
  EXPECT_TRUE(ground.IsCanThrough({0, 0}, {5000, 0}, "a").can);  // no map, no walls
  // Two triangles that share the slanted edge x + y = 100. Each names the other in nextTo, which
  // is what lets a walker change over.
  ground.Set(base::ParseJson(R"({
      "triangle0":{"vertex0":{"x":0,"y":0},"vertex1":{"x":100,"y":0},"vertex2":{"x":0,"y":100},
                   "nextTo":["triangle1"]},
      "triangle1":{"vertex0":{"x":101,"y":-1},"vertex1":{"x":101,"y":101},"vertex2":{"x":-1,"y":101},
                   "nextTo":["triangle0"]}})"));
  // Both points lie outside of the triangles, so the step is refused, but there is no edge to
  // slide along.
  const auto first = ground.IsCanThrough({-9, 0}, {-5, 5}, "a");
  EXPECT_FALSE(first.can);
  EXPECT_FALSE(first.wall);  // nobody knows where he came from
  EXPECT_TRUE(ground.IsCanThrough({0, 0}, {20, 20}, "a").can);
  // The sums are 40 and 160, so this step crosses the shared edge of 100 into the neighbour.
  EXPECT_TRUE(ground.IsCanThrough({20, 20}, {80, 80}, "a").can);
  const auto out = ground.IsCanThrough({80, 80}, {120, 80}, "a");
  ASSERT_TRUE(out.wall);
  // Nothing lies beyond x = 101, so that edge is given back as the wall. Both of its ends have
  // this x, whichever comes first.
  EXPECT_EQ(out.wall->from.x, 101);
}

TEST(Ground, AWayEndsWhereItIsBlocked) {
  TestWorld test;
  world::Map& map = test.world.map;
  // The height of the start is kept, and the 0 of the other point does not count.
  EXPECT_EQ(map.CoordAvaible({0, 7, 0}, {12, 0, 0}), (common::Vector{12, 7, 0}));
  EXPECT_EQ(map.CoordAvaible({0, 7, 0}, {3, 0, 0}), (common::Vector{3, 7, 0}));
  map.AddHeightArea({9, -5, 10, 10}, world::Map::INVALID_HEIGHT);
  // The blocked ground begins at x 9, but the answer is 5: the last free step, and not the edge
  // itself.
  EXPECT_EQ(map.CoordAvaible({0, 7, 0}, {12, 0, 0}), (common::Vector{5, 7, 0}));
}

}  // namespace
