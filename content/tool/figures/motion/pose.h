// pose.h
// A pose as an animator thinks of it: where hips, hands and feet are and which way the body leans.
// Lengths are shares of the arm or leg, so one pose fits every figure. Angles are degrees.
#pragma once
#include <array>
#include <string>

namespace content::figures {

// Turns of the body parts are counted from the figure's own facing, not from the part below:
// pitch leans forward, yaw turns to the figure's left, roll leans to its left.
enum Channel {
  kTurn,  // the whole figure, to its left
  kHurt,  // from 0.5 on it wears its other face
  kHipsSide,
  kHipsUp,
  kHipsForward,
  kHipsPitch,
  kHipsYaw,
  kHipsRoll,
  kChestPitch,
  kChestYaw,
  kChestRoll,
  kHeadPitch,
  kHeadYaw,
  kHeadRoll,
  // A hand is counted from its shoulder: 1 = stretched arm. `elbow` swings the elbow up and out.
  kReachL,
  kReachLOut = kReachL,
  kReachLUp,
  kReachLForward,
  kReachLElbow,
  kReachLBend,
  kReachR,
  kReachROut = kReachR,
  kReachRUp,
  kReachRForward,
  kReachRElbow,
  kReachRBend,
  // A foot is counted from where it stands in the bind pose. Pitch lifts the heel; negative, the
  // toes.
  kStepL,
  kStepLOut = kStepL,
  kStepLUp,
  kStepLForward,
  kStepLPitch,
  kStepLYaw,
  kStepLKnee,
  kStepR,
  kStepROut = kStepR,
  kStepRUp,
  kStepRForward,
  kStepRPitch,
  kStepRYaw,
  kStepRKnee,
  kChannels
};

using Pose = std::array<float, kChannels>;

// -1 for an unknown name such as "hips.up" or "handL.out".
int FindChannel(const std::string& name);
// Left and right exchanged.
Pose Mirrored(const Pose& pose);

}  // namespace content::figures
