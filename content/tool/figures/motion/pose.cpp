#include "content/tool/figures/motion/pose.h"

#include <utility>

namespace content::figures {

namespace {

constexpr std::array<const char*, kChannels> kNames{
    "turn",       "hurt",      "hips.side",     "hips.up",       "hips.forward",  "hips.pitch",
    "hips.yaw",   "hips.roll", "chest.pitch",   "chest.yaw",     "chest.roll",    "head.pitch",
    "head.yaw",   "head.roll", "handL.out",     "handL.up",      "handL.forward", "handL.elbow",
    "handL.bend", "handR.out", "handR.up",      "handR.forward", "handR.elbow",   "handR.bend",
    "footL.out",  "footL.up",  "footL.forward", "footL.pitch",   "footL.yaw",     "footL.knee",
    "footR.out",  "footR.up",  "footR.forward", "footR.pitch",   "footR.yaw",     "footR.knee"};

}  // namespace

int FindChannel(const std::string& name) {
  for (int i = 0; i < kChannels; ++i)
    if (name == kNames[i]) return i;
  return -1;
}

Pose Mirrored(const Pose& pose) {
  Pose other = pose;
  for (const int channel :
       {kTurn, kHipsSide, kHipsYaw, kHipsRoll, kChestYaw, kChestRoll, kHeadYaw, kHeadRoll})
    other[channel] = -pose[channel];
  for (int i = 0; i < kReachR - kReachL; ++i) std::swap(other[kReachL + i], other[kReachR + i]);
  for (int i = 0; i < kStepR - kStepL; ++i) std::swap(other[kStepL + i], other[kStepR + i]);
  return other;
}

}  // namespace content::figures
