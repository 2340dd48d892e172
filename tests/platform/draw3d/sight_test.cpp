/*
 * Checks what a view hands on for drawing, without drawing it: View::Show fills a Sight with the
 * meshes and billboards of the scene, their depths and blended transforms. Most tests put boxes
 * before a camera at the origin that looks along positive z, call Look and read the lists. The
 * last two leave the view aside and check how nodes are cloned and which way the triangles of
 * primitives face.
 */
#include <gtest/gtest.h>

#include "platform/draw2d/texture/bitmap.h"
#include "platform/draw3d/material/material.h"
#include "platform/draw3d/model/animator.h"
#include "platform/draw3d/scene/billboard.h"
#include "platform/draw3d/shape/primitives.h"
#include "platform/draw3d/shape/terrain.h"
#include "platform/draw3d/view/sight.h"
#include "platform/draw3d/view/view.h"
#include "tests/platform/draw3d/figure.h"

namespace platform::draw3d {
namespace {

using base::MakeRef;

class SightTest : public ::testing::Test {
 protected:
  SightTest() { view.SetCamera(MakeRef<Camera>()); }

  Ref<Mesh> AddBox(Vec3 place) {
    const auto box = MakeRef<Mesh>(MakeRef<Geometry>(Box(10, 10, 10)), white);
    box->SetPosition(place);
    view.scene->Add(box);
    return box;
  }
  // Returns a reference into `sight`, which the next Look fills anew; blend says how far between
  // the last two frames the picture stands, with 1 being the newest.
  const std::vector<Sight::SeenMesh>& Look(float blend = 1) {
    view.Show(sight, blend);
    return sight.meshes;
  }

  View view;
  Sight sight;
  Ref<Material> white = MakeRef<Material>(0xFFFFFF);
};

TEST_F(SightTest, HoldsWhatTheCameraMaySee) {
  const auto near = AddBox({0, 0, 100}), far = AddBox({5, 0, 500});
  AddBox({0, 0, -100});
  // Drops only this box's hold on the material; the others go on sharing `white`.
  AddBox({0, 0, 50})->material.reset();
  AddBox({0, 0, 50})->visible = false;
  // Far to the side of the view, yet its shadow could fall into it, so it is kept and marked as
  // not in the picture.
  const auto caster = AddBox({2000, 0, 100});
  caster->castsShadows = true;
  // Taken off the depth: 500 - 450 = 50.
  far->zOffset = 450;

  const auto& seen = Look();
  ASSERT_EQ(seen.size(), 3u);
  EXPECT_EQ(seen[0].mesh, near.get());
  EXPECT_NEAR(seen[0].depth, 100, 1e-3);
  EXPECT_NEAR(seen[1].depth, 50, 1e-3) << "drawn later than it stands";
  EXPECT_EQ(seen[2].mesh, caster.get());
  EXPECT_FALSE(seen[2].inPicture);

  // The projection agrees with the camera's own.
  const Vec4 place = sight.projection * sight.view * Vec4(5, 7, 500, 1);
  const Projected wanted = view.camera()->Project({5, 7, 500});
  EXPECT_NEAR(place.x / place.w, wanted.x, 1e-5);
  // Project counts y downwards, the matrices upwards.
  EXPECT_NEAR(place.y / place.w, -wanted.y, 1e-5);
}

TEST_F(SightTest, StandsBetweenTheLastTwoFrames) {
  const auto box = AddBox({0, 0, 100});
  // Keeps x = 0 as the earlier state; half way to 10 is 5.
  view.BeginFrame();
  box->x = 10;
  EXPECT_EQ(Look(0.5f)[0].transform[3].x, 5);
  view.blending = false;
  EXPECT_EQ(Look(0.5f)[0].transform[3].x, 10);
}

TEST_F(SightTest, SeesMeshesWhosePartsFlyFar) {
  const auto sparks = AddBox({2000, 0, 100});
  EXPECT_TRUE(Look().empty());
  // The sphere moves with the mesh and reaches from x = 2000 back to 0, right before the camera.
  sparks->SetBoundingSphere({Vec3(0), 2000});
  EXPECT_EQ(Look().size(), 1u);
}

TEST_F(SightTest, BillboardsHaveTheSizeOfTheirNodes) {
  const auto picture = MakeRef<Billboard>(white, 20, 10);
  const auto group = MakeRef<Node>();
  group->SetScale(2);
  picture->SetPosition({3, 0, 50});
  picture->SetScale({1.5f, 1, 1});
  picture->rotationZ = 30;
  group->Add(picture);
  view.scene->Add(group);
  Look();
  ASSERT_EQ(sight.billboards.size(), 1u);
  // The group doubles both place and size: 3 and 50 become 6 and 100, 20 * 1.5 * 2 = 60 and 10 * 2
  // = 20. The turn about z must leave the size alone.
  EXPECT_LT(glm::distance(sight.billboards[0].center, Vec3(6, 0, 100)), 1e-4f);
  EXPECT_LT(glm::distance(sight.billboards[0].size, Vec2(60, 20)), 1e-4f);
}

TEST_F(SightTest, TerrainIsBuiltWhenItHasAMaterial) {
  const auto heights = MakeRef<draw2d::Bitmap>(3, 3, 0xFF000000);
  heights->Set(0, 0, 0xFFFF0000);  // the top left is a hill
  const auto terrain = MakeRef<Terrain>(heights, 200.0f, 50.0f, 100.0f, 2, 2);
  terrain->z = 300;
  view.scene->Add(terrain);
  EXPECT_TRUE(Look().empty());
  // Showing the view builds the ground, but not as long as there is nothing to draw it with.
  EXPECT_FALSE(terrain->geometry);
  terrain->material = white;
  EXPECT_EQ(Look().size(), 1u);
  const Vertex& corner = terrain->geometry->shape().vertices[0];
  // Full red is the full height of 50. The picture's top left lies at -x and +z, and vertices do
  // not include the node's own z of 300.
  EXPECT_EQ(corner.position, Vec3(-100, 50, 50));
  EXPECT_GT(corner.normal.y, 0);
}

TEST(Mesh, ClonesShareAllButTheAnimator) {
  const Model figure = MakeFigure();
  const ModelPart& part = figure.parts[0];
  const auto clips = MakeRef<ClipSet>();
  clips->Add(part.clips[0]);
  const auto group = MakeRef<Node>();
  const auto mesh = MakeRef<Mesh>(part.geometry, MakeRef<Material>(0xFFFFFF));
  mesh->animator = MakeRef<Animator>(clips, part.skeleton);
  mesh->SetBoundingSphere({Vec3(0), 7});
  group->Add(mesh);
  const Ref<Node> copy = group->Clone();
  const auto copied = copy->children()[0].as<Mesh>();
  EXPECT_EQ(copied->geometry, mesh->geometry);
  EXPECT_EQ(copied->material, mesh->material);
  EXPECT_EQ(copied->boundingSphere().radius, 7);
  // Each copy has to keep its own time in a clip, while the clips themselves can be shared.
  EXPECT_NE(copied->animator, mesh->animator);
  EXPECT_EQ(copied->animator->clips, clips);
}

// Each triangle of a primitive faces outward, clockwise as seen from there.
TEST(Primitives, FaceOutward) {
  for (const Shape& shape : {Box(2, 3, 4), Sphere(5, 8, 6), Cylinder(1, 2, 3, 7)}) {
    for (std::size_t i = 0; i < shape.indices.size(); i += 3) {
      const Vertex* corners[3];
      for (int j = 0; j < 3; ++j) corners[j] = &shape.vertices[shape.indices[i + j]];
      const Vec3 side = corners[1]->position - corners[0]->position;
      const Vec3 other = corners[2]->position - corners[0]->position;
      const Vec3 front = glm::cross(side, other);
      if (glm::length(front) < 1e-4f) continue;  // at a pole
      // These shapes are convex and lie around the origin, so a corner's position also points
      // outward.
      EXPECT_GT(glm::dot(front, corners[0]->position), 0);
      EXPECT_GT(glm::dot(front, corners[0]->normal), 0);
    }
  }
  EXPECT_EQ(Plane(2, 2).vertices[0].normal, Vec3(0, 1, 0));
  EXPECT_EQ(Plane(2, 2).vertices[0].position, Vec3(-1, 0, 1));
  EXPECT_EQ(Plane(2, 2, PlaneStands::Yes).vertices[0].normal, Vec3(0, 0, -1));
}

}  // namespace
}  // namespace platform::draw3d
