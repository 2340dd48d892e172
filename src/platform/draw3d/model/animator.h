// animator.h
// Plays the clips of one mesh. A hub hero runs by itself; a fight sets the time by hand.
//
//   auto animator = MakeRef<Animator>(clips, skeleton);
//   animator->automatic = false;
//   animator->Play("run");
//   animator->SetTime(frame * Clip::kFrameMs);
//   Vec3 middle = TransformPoint(mesh->SceneTransform() * animator->GlobalPose(1), Vec3(0));
#pragma once

#include <array>

#include "platform/draw3d/model/animator_base.h"
#include "platform/draw3d/model/clip.h"

namespace platform::draw3d {

// What a joint does to a vertex as modelled: three rows of a matrix, as the shader reads them.
using JointMatrix = std::array<Vec4, 3>;

class Animator : public AnimatorBase {
 public:
  Animator(Ref<ClipSet> clips, Ref<Skeleton> skeleton);
  ~Animator() override;

  const Ref<ClipSet> clips;
  const Ref<Skeleton> skeleton;

  // From the start of the clip, and running when `automatic`. False for an unknown name, which
  // changes nothing.
  bool Play(std::string_view name);
  const Ref<Clip>& clip() const { return clip_; }  // empty before the first Play

  // ms from the start of the clip. A looping clip goes round, another one holds its last frame.
  void SetTime(double ms);
  double time() const { return time_; }
  // Back to the start, if this clip plays.
  void Reset(std::string_view name);

  // Another one that plays the same, for a copy of the mesh.
  Ref<Animator> Clone() const;

  // From the joint's space to the mesh's, in the present frame. An unknown joint has the identity.
  Mat4 GlobalPose(int joint) const;

  // ---- For the view and the renderer.

  void BeginFrame();
  // One matrix for each joint, `blend` between the last frame and the present one. Good until the
  // next call; asking twice for the same moment costs nothing.
  std::span<const JointMatrix> Skin(float blend);

 protected:
  void Update(double ms) override;

 private:
  JointPose LocalPose(std::size_t joint, const Clip::Moment& moment) const;
  double ShownTime(float blend) const;

  Ref<Clip> clip_;
  double time_ = 0;
  Ref<Clip> lastClip_;  // in the last frame
  double lastTime_ = 0;

  Ref<Clip> skinClip_;  // what `skin_` shows
  double skinTime_ = -1;
  std::vector<JointMatrix> skin_;
};

}  // namespace platform::draw3d
