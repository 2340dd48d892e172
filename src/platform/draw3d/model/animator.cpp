/*
 * Keeps the place in the playing clip and turns it into joint matrices for the renderer. Play,
 * SetTime and Update move the present time, BeginFrame remembers it as the last one, and Skin
 * shows a moment between the two. So BeginFrame has to be called before the time of a new frame is
 * set, or there is nothing to blend.
 */
#include "platform/draw3d/model/animator.h"

#include <cmath>

#include "base/events/guarded.h"

namespace platform::draw3d {
namespace {

// A clip that went on by more than this between two frames was set to another place.
constexpr double kLongestStep = 100;

JointMatrix MatrixOf(const JointPose& pose) {
  const glm::mat3 turn = glm::mat3_cast(pose.rotation);
  JointMatrix rows;
  for (int i = 0; i < 3; ++i) {
    // glm keeps columns, so turn[column][row] is read across to make rows. No turn and a position
    // of (5, 0, 0) gives the first row (1, 0, 0, 5).
    rows[i] = Vec4(turn[0][i], turn[1][i], turn[2][i], pose.position[i]);
  }
  return rows;
}

}  // namespace

Animator::Animator(Ref<ClipSet> clips, Ref<Skeleton> skeleton)
    : clips(std::move(clips)), skeleton(std::move(skeleton)) {}

Animator::~Animator() = default;

bool Animator::Play(std::string_view name) {
  Ref<Clip> clip = clips->Get(name);
  if (!clip) return false;
  if (clip->tracks().size() != skeleton->joints().size()) {
    // This is only reported: the clip plays all the same, and LocalPose gives joints without a
    // track their bind pose.
    base::ReportError("animation", "clip '" + clip->name + "' has other joints than skeleton '" +
                                       skeleton->name + "'");
  }
  clip_ = std::move(clip);
  time_ = 0;
  if (automatic) Start();
  return true;
}

void Animator::SetTime(double ms) { time_ = ms; }

void Animator::Reset(std::string_view name) {
  if (clip_ && clip_->name == name) time_ = 0;
}

Ref<Animator> Animator::Clone() const {
  auto copy = base::MakeRef<Animator>(clips, skeleton);
  copy->name = this->name;
  copy->speed = speed;
  copy->automatic = automatic;
  copy->clip_ = clip_;
  copy->time_ = time_;
  // Comes last, so that a listener to "start" finds the copy complete. The last frame is not
  // copied; until its first BeginFrame the copy shows its present time unblended.
  if (running()) copy->Start();
  return copy;
}

void Animator::Update(double ms) {
  time_ += ms;
  // A clip that does not loop runs on past its end, where Clip::At holds the last frame.
  if (clip_ && clip_->looping) time_ = std::fmod(time_, clip_->duration());
}

JointPose Animator::LocalPose(std::size_t joint, const Clip::Moment& moment) const {
  const bool moved = clip_ && joint < clip_->tracks().size();
  return moved ? clip_->PoseOf(joint, moment) : skeleton->joints()[joint].bind;
}

Mat4 Animator::GlobalPose(int joint) const {
  const auto& joints = skeleton->joints();
  if (joint < 0 || joint >= static_cast<int>(joints.size())) return Mat4(1);
  const Clip::Moment moment = clip_ ? clip_->At(time_) : Clip::Moment();
  JointPose pose = LocalPose(joint, moment);
  for (int at = joints[joint].parent; at >= 0; at = joints[at].parent) {
    // Goes from the joint up to the root; each parent is put on the left, as it acts after its
    // child.
    pose = LocalPose(at, moment) * pose;
  }
  return TransformOf(pose.position, pose.rotation);
}

void Animator::BeginFrame() {
  lastClip_ = clip_;
  lastTime_ = time_;
}

double Animator::ShownTime(float blend) const {
  if (!clip_ || lastClip_ != clip_) return time_;
  double step = time_ - lastTime_;
  // In a looping clip of 1000 ms, going from 990 to 10 gives -980 + 1000 = 20. Half way is then
  // 1000, which Clip::At takes round to the start.
  if (step < 0 && clip_->looping) step += clip_->duration();  // it went round
  if (step < 0 || step > kLongestStep) return time_;
  return lastTime_ + step * blend;
}

std::span<const JointMatrix> Animator::Skin(float blend) {
  const double time = ShownTime(blend);
  // The clip is compared too, since another one may be shown at the same time.
  if (time == skinTime_ && clip_ == skinClip_) return skin_;
  skinTime_ = time;
  skinClip_ = clip_;

  const auto& joints = skeleton->joints();
  const Clip::Moment moment = clip_ ? clip_->At(time) : Clip::Moment();
  std::array<JointPose, Skeleton::kMostJoints> poses;
  skin_.resize(joints.size());
  for (std::size_t i = 0; i < joints.size(); ++i) {
    poses[i] = LocalPose(i, moment);
    // The parent's pose is already complete here, because parents stand before their children.
    if (joints[i].parent >= 0) poses[i] = poses[joints[i].parent] * poses[i];
    skin_[i] = MatrixOf(poses[i] * skeleton->toJoint(i));
  }
  return skin_;
}

}  // namespace platform::draw3d
