/*
 * Plays the clips of a small test figure and reads the result back as joint poses and as the skin
 * matrices for drawing. Time moves in two ways: by SetTime() with automatic off, or by the frames
 * of a View. The clips are simple enough to calculate by hand: "bend" leans joint 2 by 3 degrees a
 * frame and goes round, "fall" lifts the figure by 1 a frame and stops at its end. The animator
 * shares the clip set with the fixture, so clips added later can be played too.
 */
#include <gtest/gtest.h>

#include "platform/draw3d/model/animator.h"
#include "platform/draw3d/view/view.h"
#include "tests/platform/draw3d/figure.h"
#include "tests/support/errors.h"

namespace platform::draw3d {
namespace {

class AnimatorTest : public ::testing::Test {
 protected:
  // The animator was built on a set that was still empty; clips are looked up by name when they
  // are played. The members must stay in the order figure, clips, animator, as each initialiser
  // uses those before it.
  AnimatorTest() {
    for (const Ref<Clip>& clip : figure.parts[0].clips) clips->Add(clip);
  }
  // How far joint 2 leans to the left of joint 1; 3 degrees a frame in "bend".
  float Lean() const {
    // Joint 1 stands at height 10, so taking that off gives the way from it to joint 2. The minus
    // sign makes a lean towards negative x positive.
    const Vec3 place(animator->GlobalPose(2)[3]);
    return glm::degrees(std::atan2(-place.x, place.y - 10));
  }
  float Height(int joint) const { return animator->GlobalPose(joint)[3].y; }
  // The same as the renderer sees it, by the top of the last joint.
  float ShownHeight(float blend) const { return animator->Skin(blend)[0][1].w; }

  Model figure = MakeFigure();
  Ref<ClipSet> clips = base::MakeRef<ClipSet>();
  Ref<Animator> animator = base::MakeRef<Animator>(clips, figure.parts[0].skeleton);
};

TEST_F(AnimatorTest, PosesRightAfterSetTime) {
  animator->automatic = false;
  EXPECT_NEAR(Height(4), 40, 1e-4) << "as modelled before a clip plays";
  ASSERT_TRUE(animator->Play("bend"));
  animator->SetTime(4 * Clip::kFrameMs);
  EXPECT_NEAR(Lean(), 12, 1e-3);
  animator->SetTime(4.5 * Clip::kFrameMs);
  EXPECT_NEAR(Lean(), 13.5, 1e-3);
  // Frame 9 leans by 27 degrees and frame 0 by none, so halfway is 13.5. Frame 12 of ten is frame
  // 2, which leans by 6.
  animator->SetTime(9.5 * Clip::kFrameMs);
  EXPECT_NEAR(Lean(), 13.5, 1e-2) << "halfway back from the last frame to the first";
  animator->SetTime(12 * Clip::kFrameMs);
  EXPECT_NEAR(Lean(), 6, 1e-3) << "goes round";
  // A joint that doesn't exist gives the identity.
  EXPECT_EQ(animator->GlobalPose(99), Mat4(1));

  EXPECT_FALSE(animator->Play("nothing"));
  EXPECT_NEAR(Lean(), 6, 1e-3) << "an unknown name changes nothing";
  ASSERT_TRUE(animator->Play("fall"));
  EXPECT_NEAR(Height(1), 10, 1e-4) << "from its start";
  animator->SetTime(5000);
  EXPECT_NEAR(Height(1), 19, 1e-3) << "holds its last frame";
}

TEST_F(AnimatorTest, RunsByItselfFromTheFrameAfterItsStart) {
  View view;
  animator->speed = 2;
  animator->Play("fall");
  // Nothing hands the animator to the view; beginning a frame must reach it by itself. The first
  // frame after a start shows the pose as it is, and the next adds 2 at double speed. The same
  // holds after Stop() and Start().
  const auto frame = [&] {
    view.BeginFrame();
    view.EndFrame();
    return Height(0);
  };
  EXPECT_NEAR(frame(), 0, 1e-3);
  EXPECT_NEAR(frame(), 2, 1e-3);
  animator->Stop();
  EXPECT_NEAR(frame(), 2, 1e-3);
  animator->Start();
  frame();
  EXPECT_NEAR(frame(), 4, 1e-3);
  // Reset() acts on the clip that is playing; any other name leaves the time alone.
  animator->Reset("bend");
  EXPECT_NEAR(Height(0), 4, 1e-3) << "another clip";
  animator->Reset("fall");
  EXPECT_NEAR(Height(0), 0, 1e-3);
}

TEST_F(AnimatorTest, IsShownBetweenItsLastTwoFrames) {
  animator->automatic = false;
  animator->Play("fall");
  // BeginFrame() puts the present pose aside as the earlier one, so it must come before SetTime().
  // A blend of 0 shows the earlier pose and 1 the new one.
  const auto step = [&](double frame) {
    animator->BeginFrame();
    animator->SetTime(frame * Clip::kFrameMs);
  };
  step(1);
  EXPECT_NEAR(ShownHeight(0.5f), 0.5, 1e-3);
  EXPECT_NEAR(ShownHeight(1), 1, 1e-3);
  // A jump from frame 1 to 8 is not blended, or the figure would be seen sliding through poses it
  // never took. Even a blend of 0 shows the new pose, as it does after a step back or a change of
  // clip.
  step(8);
  EXPECT_NEAR(ShownHeight(0), 8, 1e-3) << "set further on";
  step(7);
  EXPECT_NEAR(ShownHeight(0), 7, 1e-3) << "set back";
  animator->BeginFrame();
  animator->Play("bend");
  EXPECT_NEAR(ShownHeight(0), 0, 1e-3) << "another clip";
}

TEST_F(AnimatorTest, ClipsMayComeLaterAndHaveOtherJoints) {
  const ReportedErrors errors;
  clips->Add(MakeClip("short", {3, 3, 10}, false));
  ASSERT_TRUE(animator->Play("short"));
  animator->SetTime(5 * Clip::kFrameMs);
  // Joint 4 keeps its modelled height of 40 and is carried up by the five frames: 45.
  EXPECT_NEAR(Height(4), 45, 1e-3);
}

TEST_F(AnimatorTest, ACopyPlaysTheSameByItself) {
  animator->automatic = false;
  animator->Play("fall");
  animator->SetTime(3 * Clip::kFrameMs);
  const Ref<Animator> copy = animator->Clone();
  // Set back after the copy was made, so a time shared by both would show.
  animator->SetTime(0);
  EXPECT_NEAR(copy->GlobalPose(0)[3].y, 3, 1e-3);
}

}  // namespace
}  // namespace platform::draw3d
