/*
 * Checks how nodes, lights and cameras stand under a parent, take properties by name and are shown
 * between two frames. View::BeginFrame keeps the present place as the last one, what is set
 * afterwards is the new one, and ShownTransform(0.5f) gives the picture halfway. The tests of
 * Blending therefore go in rounds of setting, looking and beginning a frame, and a round starts
 * from the place the one before it left.
 */
#include <gtest/gtest.h>

#include "platform/draw3d/scene/light.h"
#include "platform/draw3d/view/view.h"

namespace platform::draw3d {
namespace {

using base::MakeRef;

TEST(Node, MovesToItsNewParentWithItsOwnNumbers) {
  const auto first = MakeRef<Node>(), second = MakeRef<Node>(), child = MakeRef<Node>();
  second->SetPosition({0, 10, 0});
  second->rotationY = 90;
  first->Add(child);
  child->x = 5;
  second->Add(child);
  EXPECT_TRUE(first->children().empty());
  EXPECT_EQ(child->parent(), second.get());
  // The child keeps its x of 5. A parent turned by 90 degrees about y leads x to -z, and its own
  // place adds the 10 in height.
  EXPECT_LT(glm::distance(child->scenePosition(), Vec3(0, 10, -5)), 1e-4f);
  // By now `second` holds the child, so this would close a ring.
  EXPECT_THROW(child->Add(second), std::logic_error);
  first->Remove(child);  // not there
  EXPECT_TRUE(second->Contains(*child));
}

TEST(Node, DataNamesItsNumbers) {
  const auto light = MakeRef<Light>(Light::Kind::Point);
  EXPECT_TRUE(light->SetProperty("rotationY", "45"));
  EXPECT_TRUE(light->SetProperty("color", "0xFF8000"));
  EXPECT_TRUE(light->SetProperty("visible", 0));
  EXPECT_FALSE(light->SetProperty("parent", 1));
  EXPECT_EQ(light->rotationY, 45);
  EXPECT_EQ(light->color, 0xFF8000u);
  EXPECT_FALSE(light->visible);
}

// A node that stood at x = 0 in the last frame, and what a picture halfway to the next shows.
class Blending : public ::testing::Test {
 protected:
  Blending() {
    view.scene->Add(group);
    group->Add(node);
    view.BeginFrame();
  }
  float Shown() const { return node->ShownTransform(0.5f)[3].x; }

  View view;
  Ref<Node> group = MakeRef<Node>(), node = MakeRef<Node>();
};

TEST_F(Blending, ShowsAWalkerBetweenItsLastTwoFrames) {
  node->x = 10;
  EXPECT_NEAR(Shown(), 5, 1e-4);
  // The group goes from 0 to 4 and the node from 0 to 10, so halfway is 2 + 5 = 7.
  group->x = 4;
  EXPECT_NEAR(Shown(), 7, 1e-4);
  view.BeginFrame();
  EXPECT_NEAR(Shown(), 14, 1e-4) << "it stands still now";
  node->rotationY = 350;  // the short way back
  const Vec3 ahead = TransformDirection(node->ShownTransform(0.5f), {1, 0, 0});
  EXPECT_LT(glm::distance(ahead, Turn(TurnOf({0, -5, 0}), {1, 0, 0})), 1e-4f);
}

TEST_F(Blending, ShowsWhereItIsWhatWasPlacedAnew) {
  node->x = 10;
  node->Snap();
  EXPECT_EQ(Shown(), 10);
  view.BeginFrame();

  node->x = 20;
  group->Snap();
  EXPECT_EQ(Shown(), 20) << "a node above it was placed anew";
  view.BeginFrame();

  node->x = 400;
  EXPECT_EQ(Shown(), 400) << "too far for one frame";
  view.BeginFrame();

  node->x = 410;
  node->rotationY = 180;
  EXPECT_EQ(Shown(), 410) << "faced about";
  view.BeginFrame();

  // The group stands at 0, so the node does not jump; the change of parent alone keeps it from
  // showing 415.
  view.scene->Add(node);
  node->x = 420;
  EXPECT_EQ(Shown(), 420) << "another parent";
}

TEST_F(Blending, ShowsWhereItIsWhatHasJustAppeared) {
  // Hidden when the frame begins, the node has no last place to blend from, so it shows 10 and not
  // 5.
  group->visible = false;
  view.BeginFrame();
  node->x = 10;
  group->visible = true;
  EXPECT_EQ(Shown(), 10);
  view.BeginFrame();
  node->x = 20;
  EXPECT_EQ(Shown(), 15);
}

TEST_F(Blending, CamerasBlendToo) {
  const auto camera = MakeRef<Camera>();  // stands in no scene
  // No scene leads to this camera, so the view itself has to take it from frame to frame.
  view.SetCamera(camera);
  camera->x = 10;
  camera->lens.fieldOfView = 50;
  EXPECT_EQ(camera->ShownTransform(0.5f)[3].x, 10) << "new on the view";
  view.BeginFrame();
  camera->x = 20;
  camera->lens.fieldOfView = 40;
  EXPECT_EQ(camera->ShownTransform(0.5f)[3].x, 15);
  EXPECT_EQ(camera->ShownLens(0.5f).fieldOfView, 45);
}

}  // namespace
}  // namespace platform::draw3d
