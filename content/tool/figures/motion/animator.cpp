#include "content/tool/figures/motion/animator.h"

#include <algorithm>
#include <cmath>
#include <glm/gtx/quaternion.hpp>

namespace content::figures {

namespace {

const glm::vec3 kUp{0, 1, 0}, kForward{0, 0, -1};
constexpr float kToes = 1.45f,
                kHeel = 0.67f;  // the points on which a shoe rolls, in heights of the ankle

glm::vec3 Across(glm::vec3 v, glm::vec3 axis) {
  const auto across = v - axis * glm::dot(v, axis);
  return glm::length(across) > 1e-4f
             ? glm::normalize(across)
             : glm::normalize(glm::cross(axis, glm::vec3(axis.y, axis.z, axis.x)));
}

// The turn that takes one bone with its bending side to another.
glm::quat BoneTurn(glm::vec3 restBone, glm::vec3 restBend, glm::vec3 bone, glm::vec3 bend) {
  const auto frame = [](glm::vec3 along, glm::vec3 side) {
    side = Across(side, along);
    return glm::mat3(along, side, glm::cross(along, side));
  };
  return glm::normalize(
      glm::quat_cast(frame(bone, bend) * glm::transpose(frame(restBone, restBend))));
}

}  // namespace

Clip Animator::Bake(const Timeline& timeline) const {
  Clip clip{timeline.name, timeline.loops, {}};
  std::vector<Swing> swings(rig_.joints().size());
  // A loop runs a few rounds first, until what swings has found its rhythm.
  const int before = timeline.loops ? 3 * timeline.frames : 0;
  for (int frame = -before; frame < timeline.frames; ++frame) {
    const auto pose = timeline.At(timeline.loops ? (frame + before) % timeline.frames : frame);
    auto body = Solve(pose);
    SwingJoints(body, swings, frame == -before);
    WearMask(body, pose[kHurt] >= 0.5f);
    if (frame < 0) continue;
    clip.frames.push_back(Relative(body));
    auto& now = clip.frames.back();
    if (clip.frames.size() < 2) continue;
    const auto& last = clip.frames[clip.frames.size() - 2];
    for (size_t i = 0; i < now.size(); ++i)
      if (glm::dot(now[i].rotation, last[i].rotation) < 0) now[i].rotation = -now[i].rotation;
  }
  return clip;
}

// A joint goes where its parent carries it.
void Animator::Follow(Body& body, int joint) const {
  const int parent = rig_.joints()[joint].parent;
  body.places[joint] =
      body.places[parent] + body.turns[parent] * (rig_.place(joint) - rig_.place(parent));
}

Animator::Body Animator::Solve(const Pose& pose) const {
  const size_t count = rig_.joints().size();
  Body body{std::vector<glm::quat>(count, glm::quat(1, 0, 0, 0)), std::vector<glm::vec3>(count)};
  const float leg = rig_.place(kThighL).y - rig_.place(kFootL).y;
  body.places[kHips] =
      rig_.place(kHips) + FromForward(pose[kHipsSide], pose[kHipsUp], pose[kHipsForward]) * leg;
  body.turns[kHips] = Turned(pose[kHipsPitch], pose[kHipsYaw], pose[kHipsRoll]);
  body.turns[kChest] = Turned(pose[kChestPitch], pose[kChestYaw], pose[kChestRoll]);
  body.turns[kHead] = Turned(pose[kHeadPitch], pose[kHeadYaw], pose[kHeadRoll]);
  body.turns[kSpine] = glm::slerp(body.turns[kHips], body.turns[kChest], 0.5f);
  body.turns[kNeck] = glm::slerp(body.turns[kChest], body.turns[kHead], 0.5f);
  for (int joint = kSpine; joint <= kHead; ++joint) Follow(body, joint);
  Arm(body, kCollarL, &pose[kReachL], 1);
  Arm(body, kCollarR, &pose[kReachR], -1);
  // Knees bend towards the belly, also when the figure lies down.
  const auto ahead = Turned(pose[kHipsPitch], 0, 0) * (kForward + kUp * 0.2f);
  Leg(body, kThighL, &pose[kStepL], 1, ahead);
  Leg(body, kThighR, &pose[kStepR], -1, ahead);
  for (size_t joint = kFixedJoints; joint < count; ++joint) {
    body.turns[joint] = body.turns[rig_.joints()[joint].parent];
    Follow(body, joint);
  }
  const auto turn = Turned(0, pose[kTurn], 0);
  for (size_t joint = 0; joint < count; ++joint) {
    body.turns[joint] = turn * body.turns[joint];
    body.places[joint] = turn * body.places[joint];
  }
  return body;
}

void Animator::Arm(Body& body, int collar, const float* hand, float side) const {
  enum { kOut, kUpwards, kAhead, kElbow, kBend };
  const int arm = collar + 1, last = collar + 3;
  const auto reach = FromForward(hand[kOut] * side, hand[kUpwards], hand[kAhead]);
  // The collar gives a little towards the hand.
  const auto rest = body.turns[kChest] * glm::normalize(glm::vec3(side, -0.6f, 0));
  const float give = 0.28f * std::min(1.f, glm::length(reach));
  const auto lift = glm::slerp(glm::quat(1, 0, 0, 0),
                               glm::rotation(rest, glm::normalize(reach + rest * 0.5f)), give);
  body.turns[collar] = lift * body.turns[kChest];
  Follow(body, collar);
  Follow(body, arm);
  const float length = glm::distance(rig_.place(arm), rig_.place(arm + 1)) +
                       glm::distance(rig_.place(arm + 1), rig_.place(last));
  const auto elbow = glm::angleAxis(glm::radians(-hand[kElbow] * side), glm::normalize(reach)) *
                     FromForward(0.45f * side, -0.6f, -0.7f);
  Limb(body, arm, body.places[arm] + reach * length, elbow, -kForward);
  const auto bone = glm::normalize(body.places[last] - body.places[last - 1]);
  body.turns[last] = glm::angleAxis(glm::radians(hand[kBend]),
                                    glm::normalize(glm::cross(bone, Across(elbow, bone)))) *
                     body.turns[last - 1];
}

void Animator::Leg(Body& body, int thigh, const float* foot, float side, glm::vec3 ahead) const {
  enum { kOut, kUpwards, kAhead, kPitch, kYaw, kKnee };
  Follow(body, thigh);
  const int last = thigh + 2;
  const float leg = rig_.place(thigh).y - rig_.place(last).y;
  const auto turn = Turned(foot[kPitch], foot[kYaw] * side, 0);
  // Rolls on the toes when the heel is up, on the heel when they are.
  const float ankle = rig_.place(last).y;
  const auto pivot = FromForward(0, -ankle, (foot[kPitch] > 0 ? kToes : -kHeel) * ankle);
  const auto level = Turned(0, foot[kYaw] * side, 0);
  const auto target = rig_.place(last) +
                      FromForward(foot[kOut] * side, foot[kUpwards], foot[kAhead]) * leg +
                      level * pivot - turn * pivot;
  const auto knee = Turned(0, (foot[kYaw] * 0.7f + foot[kKnee]) * side, 0) * ahead;
  Limb(body, thigh, target, knee, kForward);
  body.turns[last] = turn;
}

// Two bones reach for the target; the joint between them points to `bendTo`.
void Animator::Limb(Body& body, int upper, glm::vec3 target, glm::vec3 bendTo,
                    glm::vec3 restBend) const {
  const auto a = rig_.place(upper), b = rig_.place(upper + 1), c = rig_.place(upper + 2);
  const float first = glm::distance(a, b), second = glm::distance(b, c);
  const auto from = body.places[upper];
  const auto way = target - from;
  const float far =
      glm::clamp(glm::length(way), std::abs(first - second) + 0.5f, (first + second) * 0.998f);
  const auto ahead = glm::normalize(way), side = Across(bendTo, ahead);
  const float along = (first * first - second * second + far * far) / (2 * far);
  const auto middle =
      from + ahead * along + side * std::sqrt(std::max(0.f, first * first - along * along));
  const auto end = from + ahead * far;
  body.turns[upper] =
      BoneTurn(glm::normalize(b - a), restBend, glm::normalize(middle - from), side);
  body.turns[upper + 1] =
      BoneTurn(glm::normalize(c - b), restBend, glm::normalize(end - middle), side);
  body.places[upper + 1] = middle;
  body.places[upper + 2] = end;
}

// The other face waits inside the head.
void Animator::WearMask(Body& body, bool worn) const {
  constexpr float kInside = 6.5f;
  const int mask = rig_.Find("mask");
  if (mask >= 0 && !worn) body.places[mask] -= body.turns[mask] * kForward * kInside;
}

// Each loose joint is a weight on a spring that pulls it to where it would rest.
void Animator::SwingJoints(Body& body, std::vector<Swing>& swings, bool still) const {
  constexpr float kKept = 0.72f;  // share of the speed left after a frame
  constexpr float kGround = 6;    // no end sinks lower
  for (size_t i = kFixedJoints; i < swings.size(); ++i) {
    const auto& joint = rig_.joints()[i];
    const int parent = joint.parent;
    body.turns[i] = body.turns[parent];
    Follow(body, i);
    if (!joint.swings) continue;
    const auto bone = joint.end - joint.place;
    const auto rest = body.places[i] + body.turns[i] * bone;
    auto& swing = swings[i];
    if (still) swing = {rest, {}};
    swing.speed = (swing.speed + (rest - swing.end) * joint.stiffness) * kKept;
    swing.end += swing.speed;
    swing.end.y = std::max(swing.end.y, kGround);
    const auto out = glm::rotation(glm::normalize(rest - body.places[i]),
                                   glm::normalize(swing.end - body.places[i]));
    const float share = std::min(1.f, glm::radians(joint.most) / std::max(0.001f, glm::angle(out)));
    const auto turn = glm::slerp(glm::quat(1, 0, 0, 0), out, share);
    swing.end = body.places[i] + turn * (rest - body.places[i]);
    body.turns[i] = turn * body.turns[i];
  }
}

RigPose Animator::Relative(const Body& body) const {
  RigPose poses(body.turns.size());
  for (size_t i = 0; i < poses.size(); ++i) {
    const int parent = rig_.joints()[i].parent;
    if (parent < 0) {
      poses[i] = {body.turns[i], body.places[i]};
      continue;
    }
    const auto back = glm::conjugate(body.turns[parent]);
    poses[i] = {glm::normalize(back * body.turns[i]),
                back * (body.places[i] - body.places[parent])};
  }
  return poses;
}

}  // namespace content::figures
