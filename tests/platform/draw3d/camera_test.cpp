/*
 * Checks where cameras stand and look, and how points travel between the scene and the picture. A
 * camera looks along its own positive z axis and projects to -1 to 1, while a View turns that into
 * units of its area with y pointing down. The expected values are either worked out by hand or
 * come from going there and back: a turn through LookAt(), a point through Project() and
 * Unproject(). Cameras are placed directly, through a parent or by an OrbitController.
 */
#include <gtest/gtest.h>

#include "base/numbers/random.h"
#include "platform/draw3d/view/orbit_controller.h"
#include "platform/draw3d/view/view.h"

namespace platform::draw3d {
namespace {

// Measures the distance of the two points, so the tolerance holds for all axes together; a failure
// prints both.
void ExpectNear(Vec3 is, Vec3 wanted, float tolerance) {
  EXPECT_LE(glm::distance(is, wanted), tolerance)
      << "is " << is.x << " " << is.y << " " << is.z << ", wanted " << wanted.x << " " << wanted.y
      << " " << wanted.z;
}

TEST(Camera, OrbitsAPoint) {
  const auto camera = base::MakeRef<Camera>();
  // A pan of 180 puts the camera on the negative z side of its target: 100 - 400 = -300.
  OrbitController orbit(camera, 180, 0, 400);
  orbit.SetLookAt({0, 0, 100});
  ExpectNear(camera->position(), {0, 0, -300}, 1e-3f);
  ExpectNear(TransformDirection(camera->SceneTransform(), {0, 0, 1}), {0, 0, 1}, 1e-5f);

  // Here the line of sight is parallel to the up axis, where a side direction taken from the two
  // would vanish. The camera's own x axis must still come out as (1, 0, 0) and not flip.
  orbit.SetTiltAngle(90);  // straight from above, along the up axis
  ExpectNear(camera->position(), {0, 400, 100}, 1e-3f);
  ExpectNear(TransformDirection(camera->SceneTransform(), {0, 0, 1}), {0, -1, 0}, 1e-5f);
  ExpectNear(TransformDirection(camera->SceneTransform(), {1, 0, 0}), {1, 0, 0}, 1e-3f);
}

TEST(Camera, LooksAtPointsOfTheSceneFromInsideAMovedParent) {
  const auto cart = base::MakeRef<Node>();
  const auto camera = base::MakeRef<Camera>();
  cart->Add(camera);
  cart->SetPosition({100, 50, 0});
  cart->rotationY = 70;
  camera->SetPosition({0, 0, 20});
  // The target is given in scene space, though the camera's own position and turn count within the
  // cart. The cart's move and its 70 degrees have to be taken out again, or the point would miss
  // the middle.
  camera->LookAt({-40, 10, 300});
  const Projected middle = camera->Project({-40, 10, 300});
  EXPECT_NEAR(middle.x, 0, 1e-4);
  EXPECT_NEAR(middle.y, 0, 1e-4);
  EXPECT_GT(middle.depth, 0);
}

TEST(Camera, ItsAnglesTellWhereItLooks) {
  const auto camera = base::MakeRef<Camera>();
  for (const Vec3 turn : {Vec3(20, 0, 0), Vec3(-20, 100, 0), Vec3(15, 179, 0), Vec3(30, -135, 0)}) {
    // Turns z into a direction, looks along it and expects the same angles back. All cases have no
    // roll, since a direction can't tell one.
    camera->LookAt(TransformDirection(TransformOf({}, TurnOf(turn)), {0, 0, 100}));
    ExpectNear(camera->rotation(), turn, 1e-2f);
  }
}

TEST(View, UnprojectIsTheInverseOfProject) {
  View view;
  // The area begins left of the surface, so a forgotten offset would show. The seed is fixed,
  // which makes a failure repeatable.
  view.SetArea({-200, 0, 568, 640});
  base::Random random(7);
  const auto number = [&](float reach) {
    return static_cast<float>(random.next() * 2 - 1) * reach;
  };
  const Lens lenses[] = {{60, 20, 3000}, {45, 20, 12000}, {100, 1, 50000}};
  for (const Lens& lens : lenses) {
    const auto camera = base::MakeRef<Camera>();
    camera->lens = lens;
    camera->SetPosition({number(500), number(500), -1000});
    camera->SetRotation({number(180), number(180), number(180)});
    view.SetCamera(camera);
    for (int i = 0; i < 100; ++i) {
      // The points reach beyond the camera's place and its turn is random, so some may lie behind
      // it; the inverse must hold there too.
      const Vec3 point(number(1500), number(1500), number(1500));
      ExpectNear(view.Unproject(view.Project(point)), point, 0.01f);
    }
  }
}

TEST(View, ProjectsToSurfaceUnitsWithYDown) {
  View view;
  view.SetArea({0, 0, 1136, 640});
  view.SetCamera(base::MakeRef<Camera>());
  const Projected middle = view.Project({0, 0, 100});
  EXPECT_NEAR(middle.x, 568, 1e-3);
  EXPECT_NEAR(middle.y, 320, 1e-3);
  EXPECT_NEAR(middle.depth, 100, 1e-3);
  EXPECT_LT(view.Project({0, 10, 100}).y, 320);
  EXPECT_GT(view.Project({10, 0, 100}).x, 568);
  EXPECT_LT(view.Project({0, 0, -100}).depth, 0);
  // At z 0 the point is level with the camera and its depth is 0. The division by it must not give
  // an endless number.
  EXPECT_TRUE(std::isfinite(view.Project({5, 5, 0}).x));
}

TEST(Camera, FrustumAgreesWithThePicture) {
  const auto camera = base::MakeRef<Camera>();
  camera->SetPosition({30, 20, 10});
  camera->SetRotation({10, 200, 0});
  // The x of the left side for each unit of depth. Points on that side must project to x -1 at any
  // depth, which ties the frustum to the projection.
  const float slope = camera->Corners()[0].x / camera->lens.near;
  for (const float depth : {50.0f, 900.0f}) {
    const Vec3 edge = TransformPoint(camera->SceneTransform(), {slope * depth, 0, depth});
    EXPECT_NEAR(camera->Project(edge).x, -1, 1e-4);
  }
  const auto sees = [&](Vec3 place) {  // in the camera's own space
    const Vec3 point = TransformPoint(camera->SceneTransform(), place);
    return camera->Sees({point - Vec3(1), point + Vec3(1)});
  };
  EXPECT_TRUE(sees({0, 0, 100}));
  EXPECT_TRUE(sees({slope * 100, 0, 100}));  // half of it
  // Five units further out is more than the small box around the point can reach back, so none of
  // it is seen.
  EXPECT_FALSE(sees({slope * 100 - 5, 0, 100}));
  EXPECT_FALSE(sees({0, 0, -100}));
  EXPECT_FALSE(sees({0, 0, 5}));     // before the near plane
  EXPECT_FALSE(sees({0, 0, 3005}));  // behind the far one
  // Empty bounds are not seen anywhere.
  EXPECT_FALSE(camera->Sees({}));
}

}  // namespace
}  // namespace platform::draw3d
