/*
 * Holds the key poses of a clip and mixes them for a moment between two frames. At turns a time
 * into two frame numbers and a share, which PoseOf then applies to one joint after another, so the
 * time is worked out once for a whole skeleton. ClipSet finds clips by name.
 */
#include "platform/draw3d/model/clip.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace platform::draw3d {
namespace {

// The shorter way round; between poses a thirtieth of a second apart a straight mix is as good as
// an even turn.
Quat Mix(const Quat& from, const Quat& to, float share) {
  // A quaternion and its negative are the same turn; changing the sign when the two point apart
  // avoids the long way round.
  const float side = glm::dot(from, to) < 0 ? -1.0f : 1.0f;
  return glm::normalize(from * (1 - share) + to * (side * share));
}

}  // namespace

Clip::Clip(std::string name, int frames, bool looping, std::vector<Track> tracks)
    : name(std::move(name)), frames(frames), looping(looping), tracks_(std::move(tracks)) {
  const auto fits = [&](std::size_t entries) {
    return entries == 1 || entries == static_cast<std::size_t>(frames);
  };
  for (const Track& track : tracks_) {
    if (frames < 1 || !fits(track.rotations.size()) || !fits(track.positions.size())) {
      // The parameter `name` has been moved from by now, so the text comes from the member.
      throw std::logic_error("clip '" + this->name + "': a track has the wrong number of frames");
    }
  }
}

Clip::Moment Clip::At(double time) const {
  const double frame = std::max(0.0, time / kFrameMs);
  // With 40 frames, frame 39.25 gives {39, 39, 0} here, but {39, 0, 0.25} in a looping clip, which
  // mixes its last frame into its first. Times below 0 count as 0.
  if (!looping && frame >= frames - 1) return {frames - 1, frames - 1, 0};
  const double whole = std::floor(frame);
  // The remainder is taken before the cast, so that a very long time does not overflow an int.
  const int first = static_cast<int>(std::fmod(whole, frames));
  return {first, (first + 1) % frames, static_cast<float>(frame - whole)};
}

JointPose Clip::PoseOf(std::size_t joint, const Moment& moment) const {
  // `joint` is not checked here; Animator::LocalPose asks only for joints that have a track.
  const Track& track = tracks_[joint];
  JointPose pose{track.positions.front(), track.rotations.front()};
  if (track.rotations.size() > 1) {
    pose.rotation = Mix(track.rotations[moment.from], track.rotations[moment.to], moment.share);
  }
  if (track.positions.size() > 1) {
    pose.position =
        glm::mix(track.positions[moment.from], track.positions[moment.to], moment.share);
  }
  return pose;
}

void ClipSet::Add(const Ref<Clip>& clip) {
  for (Ref<Clip>& present : clips_) {
    if (present->name != clip->name) continue;
    // The new clip takes the old one's place, so names stay unique. An animator that plays the old
    // one keeps it through its own Ref.
    present = clip;
    return;
  }
  clips_.push_back(clip);
}

Ref<Clip> ClipSet::Get(std::string_view name) const {
  for (const Ref<Clip>& clip : clips_) {
    if (clip->name == name) return clip;
  }
  return {};
}

}  // namespace platform::draw3d
