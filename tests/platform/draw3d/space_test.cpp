/*
 * Pins down the conventions of space: which way a positive angle turns, in which order turns,
 * scale, pivot and moves apply, and that a Placement can be read back from its matrix. The tests
 * send points through the transforms and compare where they land.
 */
#include <gtest/gtest.h>

#include "platform/draw3d/scene/space.h"

namespace platform::draw3d {
namespace {

void ExpectNear(Vec3 is, Vec3 wanted, float tolerance = 1e-4f) {
  EXPECT_LE(glm::distance(is, wanted), tolerance)
      << "is " << is.x << " " << is.y << " " << is.z << ", wanted " << wanted.x << " " << wanted.y
      << " " << wanted.z;
}

TEST(Space, TurnsAboutEachAxis) {
  struct Case {
    Vec3 turn, point, result;
  };
  const Case cases[] = {
      {{0, 90, 0}, {1, 0, 0}, {0, 0, -1}},  // ground angle 90 points to the viewer
      {{0, 270, 0}, {1, 0, 0}, {0, 0, 1}}, {{90, 0, 0}, {0, 1, 0}, {0, 0, 1}},
      {{0, 0, 90}, {1, 0, 0}, {0, 1, 0}},  {{90, 90, 0}, {0, 1, 0}, {1, 0, 0}},  // x first, then y
      {{0, 90, 90}, {0, 0, 1}, {0, 1, 0}},                                       // y first, then z
  };
  // Both ways to the same turn, a full transform and the bare turn, must agree.
  for (const Case& c : cases) {
    Placement place;
    place.SetRotation(c.turn);
    ExpectNear(TransformPoint(place.transform(), c.point), c.result);
    ExpectNear(Turn(TurnOf(c.turn), c.point), c.result);
  }
}

TEST(Space, ScalesThenTurnsThenMovesAroundThePivot) {
  Placement place;
  place.SetPosition({5, 0, 0});
  place.SetRotation({0, 90, 0});
  place.SetScale({2, 1, 1});
  // 1 is scaled to 2, turned to z = -2 and then moved by 5.
  ExpectNear(TransformPoint(place.transform(), {1, 0, 0}), {5, 0, -2});
  place.pivot = {10, 0, 0};
  // The pivot itself is only moved, 10 + 5; a point one unit beside it turns around it.
  ExpectNear(TransformPoint(place.transform(), {10, 0, 0}), {15, 0, 0});
  ExpectNear(TransformPoint(place.transform(), {11, 0, 0}), {15, 0, -2});
}

TEST(Space, ReadsPlacementOutOfAMatrix) {
  // At 90 degrees about y the other two axes fall together, and a mirrored scale can be read in
  // several ways. Different angles may thus mean the same matrix, so moved points are compared and
  // not angles.
  const Vec3 turns[] = {{10, 20, 30}, {-170, 45, 100}, {0, 90, 0}, {30, 90, 0}, {0, -90, 45}};
  for (const Vec3 turn : turns) {
    for (const Vec3 scale : {Vec3(1, 2, 3), Vec3(-1, 1, 1)}) {
      Placement place, read;
      place.SetPosition({1, 2, 3});
      place.SetRotation(turn);
      place.SetScale(scale);
      read.SetTransform(place.transform());
      for (const Vec3 point : {Vec3(1, 0, 0), Vec3(0, 1, 0), Vec3(0, 0, 1)}) {
        ExpectNear(TransformPoint(read.transform(), point),
                   TransformPoint(place.transform(), point), 2e-3f);
      }
    }
  }
}

TEST(Space, AppendsSteps) {
  Mat4 matrix(1);
  matrix = AppendTranslation(matrix, {1, 0, 0});
  matrix = AppendScale(matrix, {2, 2, 2});
  // The axis needs no unit length. From the point (0, 0, 5), (2, 0, 0) lies at (2, 0, -5), which
  // turns to (-5, 0, -2) and ends at (-5, 0, 3).
  matrix = AppendRotation(matrix, 90, {0, 3, 0}, {0, 0, 5});
  ExpectNear(TransformPoint(matrix, {0, 0, 0}), {-5, 0, 3});
  // A direction is scaled and turned but not moved.
  ExpectNear(TransformDirection(matrix, {1, 0, 0}), {0, 0, -2});
}

}  // namespace
}  // namespace platform::draw3d
