// What takes hold of the camera for a while, tick by tick.
#include <gtest/gtest.h>

#include "camera/effects/camera_move.h"
#include "camera/effects/camera_over_look.h"
#include "camera/effects/camera_rotation.h"
#include "camera/effects/camera_shake.h"
#include "tests/support/errors.h"
#include "tests/support/fight/world.h"

namespace {

using base::MakeRef;
using camera::Running;
using camera::Vector;

struct Stand {
  Stand() {
    FailOnErrors();
    camera->Init(base::ParseJson(R"({"minY":0,"maxY":0,"minZ":0,"maxZ":0,"minPlayerZ":0,
                                     "maxPlayerZ":1,"lookAtOffsetX":30})"));
    camera->SetPosition({0, 0, -100}, true);
    camera->SetLookAt({0, 0, 0}, true);
  }
  ~Stand() { camera->Release(); }
  double distance() const {
    const Vector way = camera->position() - (camera->lookAt() - Vector{30, 0, 0});
    return std::sqrt(way.Dot(way));
  }
  // Degrees about the point it looks at, from where it began.
  double turned() const {
    const Vector at = camera->position();
    return std::round(std::atan2(-at.x, -at.z) * 180 / std::numbers::pi * 100) / 100;
  }

  TestWorld test;
  base::Ref<camera::Camera> camera = MakeRef<camera::Camera>(test.world);
};

TEST(CameraEffects, AShakeTremblesForItsTicksAndLeavesNoTrace) {
  Stand stand;
  const auto shown = [&] { return stand.camera->camera3D().position(); };
  const auto still = shown();
  MakeRef<camera::CameraShake>(*stand.camera, 9, 20, camera::CameraShake::TYPE_X, base::Random(1));
  MakeRef<camera::CameraShake>(*stand.camera, 3, 20, camera::CameraShake::TYPE_Y, base::Random(1));
  for (int tick = 1; tick <= 3; ++tick) {
    stand.test.Tick();
    EXPECT_NE(shown().y, still.y) << tick;
    EXPECT_EQ(shown().x, still.x) << "the second one took its place";
    EXPECT_EQ(stand.camera->position(), (Vector{0, 0, -100})) << "limits never hear of it";
  }
  stand.test.Tick();
  EXPECT_EQ(shown(), still);
  EXPECT_TRUE(stand.camera->effects().empty());
}

TEST(CameraEffects, AMoveGoesStaysAndComesBack) {
  Stand stand;
  MakeRef<camera::CameraMove>(*stand.camera, 0.5, 0.125, 10);
  MakeRef<camera::CameraMove>(*stand.camera, 3, 1, 1);  // ignored
  MakeRef<camera::CameraMove>(*stand.camera, 0.5, 0);   // would never arrive
  const std::pair<int, double> kStations[] = {{1, 87.5}, {4, 50}, {14, 50}, {16, 75}, {18, 100}};
  int tick = 0;
  for (const auto& [at, distance] : kStations) {
    for (; tick < at; ++tick) stand.test.Tick();
    EXPECT_NEAR(stand.distance(), distance, 0.01) << at;
  }
  EXPECT_TRUE(Running<camera::CameraMove>(*stand.camera));
  stand.test.Tick();
  EXPECT_FALSE(Running<camera::CameraMove>(*stand.camera));
}

TEST(CameraEffects, TurnsAreStacked) {
  Stand stand;
  MakeRef<camera::CameraRotation>(*stand.camera, Vector{0, 30, 0}, 7, 0);
  MakeRef<camera::CameraRotation>(*stand.camera, Vector{0, 10, 0}, 10, 0);
  std::vector<double> seen;
  for (int tick = 0; tick < 16; ++tick) {
    stand.test.Tick();
    seen.push_back(stand.turned());
  }
  // The second one turns on from where the first has come, and goes back before it.
  const std::vector<double> wanted = {7, 14, 21, 28, 30, 40, 40, 40, 30, 30, 30, 23, 16, 9, 2, 0};
  EXPECT_EQ(seen, wanted);
  stand.test.Tick(3);
  EXPECT_TRUE(stand.camera->effects().empty());
}

TEST(CameraEffects, ASwingHoldsTheCameraUntilItPlaysAndRestsAtItsEnd) {
  Stand stand;
  const auto swing = MakeRef<camera::CameraOverLook>(*stand.camera, Vector{}, Vector{100, 0, 0},
                                                     Vector{0, 0, -400}, Vector{0, 0, -200}, 40);
  stand.test.Tick(15);
  EXPECT_EQ(stand.camera->position(), (Vector{0, 0, -400}));
  swing->Play();
  stand.test.Tick(20);
  EXPECT_EQ(stand.camera->position(), (Vector{0, 0, -250})) << "fast at the start";
  stand.test.Tick(20);
  EXPECT_EQ(stand.camera->position(), (Vector{0, 0, -200}));
  EXPECT_EQ(stand.camera->lookAt(), (Vector{130, 0, 0}));
  EXPECT_TRUE(stand.camera->effects().empty());
}

}  // namespace
