// timeline.h
// Clips as they are written: poses on a time line, with easing. 30 frames are a second.
//
//   pose NAME [POSE [mirror]] channel value ...      channels: see pose.cpp
//   clip NAME frames [loop] [drag frames] [as CLIP]  in place of an earlier one of that name;
//                                                    "as": another one's keys, faster or slower
//   key frame [flow|soft|fast|slow|over] [POSE [mirror]] channel value ...
//   + channel value ...                              goes on with the pose or key above
//   mirror                                           left and right change, in the whole file
//   include FILE                                     its clips use the poses known here
#pragma once
#include <map>
#include <vector>

#include "content/tool/figures/motion/pose.h"
#include "content/tool/figures/read/text.h"

namespace content::figures {

// How a key is reached from the one before.
enum class Ease {
  kFlow,  // through the key without a stop
  kSoft,  // slow, fast, slow
  kFast,  // starts at once and settles: blows, landings
  kSlow,  // gathers speed: falls, wind-ups
  kOver,  // shoots past the key and comes back
};

// How far a key is reached after the share `t` of the way.
float Eased(Ease ease, float t);
// The easing named next; `otherwise` when there is none.
Ease ReadEase(Line& line, Ease otherwise);

struct Key {
  float frame = 0;
  Ease ease = Ease::kFlow;
  Pose pose{};
};

struct Timeline {
  std::string name;
  int frames = 1;
  bool loops = false;
  float drag = 0;  // frames by which chest, hands and head come after the hips
  std::vector<Key> keys;

  Pose At(float frame) const;

 private:
  Pose Plain(float frame) const;
};

// In the order of the file.
std::vector<Timeline> ReadTimelines(const std::string& path);

}  // namespace content::figures
