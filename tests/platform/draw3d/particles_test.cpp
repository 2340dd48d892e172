// Layers of particles: where each is at a moment.
#include <gtest/gtest.h>

#include "platform/draw3d/material/material.h"
#include "platform/draw3d/particles/particle_mesh.h"
#include "platform/draw3d/render/pieces/particle_rows.h"
#include "platform/draw3d/shape/primitives.h"
#include "platform/draw3d/view/view.h"

namespace platform::draw3d {
namespace {

using base::MakeRef;
using namespace particles;

// The life is 2 seconds unless a test sets other times. particles::Node is written out because
// draw3d has a Node of its own.
ParticleLayer::Parts Square(std::vector<particles::Node> nodes, int count = 1) {
  return {.shape = Plane(10, 10, PlaneStands::Yes),
          .count = count,
          .times = {.duration = Vec4(2), .usesDuration = true},
          .nodes = std::move(nodes)};
}

ParticleLayer::Pose At(const ParticleLayer& layer, float time, int particle = 0) {
  ParticleLayer::Pose pose;
  EXPECT_TRUE(layer.PoseOf(particle, time, pose)) << time;
  return pose;
}

void Near(Vec3 seen, Vec3 wanted, const char* what) {
  EXPECT_LT(glm::length(seen - wanted), 1e-3f)
      << what << ": " << seen.x << " " << seen.y << " " << seen.z;
}

TEST(Particles, LiveTheirTimes) {
  ParticleLayer::Parts parts = Square({}, 2);
  parts.times = {.start = Spread(std::vector<Vec4>{Vec4(0), Vec4(0.5f)}),
                 .duration = Vec4(1),
                 .delay = Vec4(1),
                 .usesDuration = true};
  struct Case {
    bool loops;
    float time;
    bool first, second;
  };
  // The second particle starts at 0.5, and a round is 1 second of life and 1 of delay. Looping at
  // 2.1, the first is 0.1 into its next round, while the second, 1.6 after its start, still waits.
  const Case cases[] = {{false, 0, true, false},    {false, 0.7f, true, true},
                        {false, 1.2f, false, true}, {false, 2.1f, false, false},
                        {true, 2.1f, true, false},  {true, 2.6f, true, true},
                        {true, 3.2f, false, true}};
  for (const Case& each : cases) {
    parts.times.usesLooping = each.loops;
    const ParticleLayer layer(parts);
    ParticleLayer::Pose pose;
    EXPECT_EQ(layer.PoseOf(0, each.time, pose), each.first) << each.time;
    EXPECT_EQ(layer.PoseOf(1, each.time, pose), each.second) << each.time;
  }
}

TEST(Particles, MoveTurnAndGrow) {
  struct Case {
    const char* what;
    particles::Node node;
    float time;  // of a life of 2 seconds
    Vec3 offset, scale;
  };
  // Acceleration gives 10 * 2 * 2 / 2 = 20. The curve at half the life takes 2 * 0.5 * 0.5 of its
  // first point and 0.5 * 0.5 of its second: 5 and 2. An orbit with a cycle of 4 has made a
  // quarter turn after 1 second, and the 90 degrees added put it at -10; without a cycle, one life
  // is one turn. The segments at 0.75 of the life are halfway from 3 to 0.
  const Case cases[] = {
      {"position", Position{Vec4(1, 2, 3, 0)}, 1, {1, 2, 3}, Vec3(1)},
      {"velocity", Velocity{Vec4(10, 0, 0, 0)}, 1.5f, {15, 0, 0}, Vec3(1)},
      {"acceleration", Acceleration{Vec4(0, -10, 0, 0)}, 2, {0, -20, 0}, Vec3(1)},
      {"bezier", BezierCurve{Vec4(10, 0, 0, 0), Vec4(0, 8, 0, 0)}, 1, {5, 2, 0}, Vec3(1)},
      {"orbit", Orbit{.orbit = Vec4(10, 4, 90, 0), .usesCycle = true}, 1, {-10, 0, 0}, Vec3(1)},
      {"orbit in a life", Orbit{.orbit = Vec4(10, 0, 0, 0)}, 0.5f, {0, 10, 0}, Vec3(1)},
      {"oscillator", Oscillator{Vec4(5, 0, 0, 4)}, 1, {5, 0, 0}, Vec3(1)},
      {"no cycle", Oscillator{Vec4(5, 0, 0, 0)}, 1, Vec3(0), Vec3(1)},
      {"scale", Scale{.scale = Vec4(1, 3, 0, 0)}, 1, Vec3(0), Vec3(2)},
      {"scale in waves", Scale{.scale = Vec4(1, 3, 4, 0), .usesCycle = true}, 1, Vec3(0), Vec3(3)},
      {"segments", SegmentedScale{{Vec4(1, 1, 1, 0), Vec4(3, 3, 3, 0.5f), Vec4(0, 0, 0, 1)}}, 1.5f,
       Vec3(0), Vec3(1.5f)},
  };
  for (const Case& each : cases) {
    const auto pose = At(ParticleLayer(Square({each.node})), each.time);
    Near(pose.offset, each.offset, each.what);
    Near(pose.scale, each.scale, each.what);
  }
  // The axis is 2 long, which must not change the turn. A full turn takes 4 seconds, so 1 second
  // leads x to y.
  const ParticleLayer turns(Square({RotationalVelocity{Vec4(0, 0, 2, 4)}}));
  Near(Turn(At(turns, 1).turn, {1, 0, 0}), {0, 1, 0}, "a quarter turn");
}

TEST(Particles, ShowTheirColourAndPartOfThePicture) {
  const InitialColor half{Vec4(0.5f), Vec4(0)}, red{Vec4(1, 0, 0, 1), Vec4(0)};
  // Halfway from red to half is (0.75, 0.25, 0.25, 0.75), and the colour of the first node halves
  // that.
  const auto tint = At(ParticleLayer(Square({half, Color{.start = red, .end = half}})), 1).tint;
  EXPECT_EQ(tint.factor, Vec4(0.375f, 0.125f, 0.125f, 0.375f));
  // Three of the four fields are used. After 1 of 2 seconds 1.5 is cut to field 1; at 2 the count
  // would reach 3, so the last field, 2, has to stay.
  const ParticleLayer sheet(Square({SpriteSheet{.columns = 2, .rows = 2, .total = 3}}));
  EXPECT_EQ(At(sheet, 0).part, Vec4(0, 0, 0.5f, 0.5f));
  EXPECT_EQ(At(sheet, 1).part, Vec4(0.5f, 0, 0.5f, 0.5f));
  EXPECT_EQ(At(sheet, 2).part, Vec4(0, 0.5f, 0.5f, 0.5f));
  const ParticleLayer scroll(Square({Scroll{.cycle = Vec4(4), .scale = Vec4(2)}}));
  EXPECT_EQ(At(scroll, 1).part, Vec4(0.25f, 0, 2, 1));
}

TEST(Particles, HaveTheirLimits) {
  EXPECT_THROW(ParticleLayer(Square({}, 0)), std::logic_error);
  EXPECT_THROW(ParticleLayer(Square({}, 4097)), std::logic_error);
  ParticleLayer::Parts round = Square({}, 4000);
  round.shape = Sphere(10);
  EXPECT_THROW(ParticleLayer(std::move(round)), std::logic_error);
}

// Two layers of one material are one call, and cover what they cover.
TEST(Particles, OfOneLookAreOneCall) {
  View view;
  view.camera()->z = -100;
  // At a distance of 100 the picture is 2 * 100 * 1/2 = 100 high, so a square of 10 covers a tenth
  // by a tenth, 0.01.
  view.camera()->lens = {.fieldOfView = 53.1301f, .near = 1, .far = 1000};  // slope 1/2
  const auto material = MakeRef<Material>(0xFFFFFF);
  material->alphaBlending = true;
  const auto layer = MakeRef<ParticleLayer>(Square({particles::Billboard{}}, 3));
  const auto clock = MakeRef<ParticleClock>();
  for (int i = 0; i < 2; ++i) {
    const auto mesh = MakeRef<ParticleMesh>(layer, material, clock);
    // Seen from the side a plain square would cover nothing, so the area below also shows that a
    // billboard undoes the turn of its mesh.
    mesh->rotationY = 90;
    view.scene->Add(mesh);
  }
  Sight sight;
  view.Show(sight, 1);
  DrawList list;
  list.Build(sight);
  ParticleRows rows;
  rows.Join(list.blended, sight);
  ASSERT_EQ(list.blended.size(), 1u);
  EXPECT_EQ(list.blended[0].count, 6u * 6);
  EXPECT_EQ(rows.count(), 6);
  EXPECT_NEAR(rows.area(), 6 * 0.01, 1e-4) << "each a tenth of the height wide and high";
}

TEST(Particles, ThatFollowStayWhereTheyWereBorn) {
  View view;
  ParticleLayer::Parts parts = Square({Follow{}}, 2);
  parts.times.start = Spread(std::vector<Vec4>{Vec4(0), Vec4(1)});
  const auto clock = MakeRef<ParticleClock>();
  const auto mesh = MakeRef<ParticleMesh>(MakeRef<ParticleLayer>(std::move(parts)),
                                          MakeRef<Material>(0xFFFFFF), clock);
  view.scene->Add(mesh);
  // The clock counts in ms, the starts in seconds. The frames begin at 0, 600 and 1200 ms: the
  // first particle is born in the first frame at x = 10, the second, due at 1000 ms, in the third
  // at x = 30.
  for (const float x : {10, 20, 30}) {
    mesh->x = x;
    view.BeginFrame();
    clock->SetTime(clock->time() + 600);
  }
  EXPECT_EQ(mesh->BirthOf(0)[3].x, 10);
  EXPECT_EQ(mesh->BirthOf(1)[3].x, 30);
}

}  // namespace
}  // namespace platform::draw3d
