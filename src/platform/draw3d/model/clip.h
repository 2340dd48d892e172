// clip.h
// One movement of a figure, 30 poses a second, and the set of movements that it knows.
#pragma once

#include "base/text/name.h"
#include "platform/draw3d/model/skeleton.h"

namespace platform::draw3d {

class Clip : public base::Counted {
 public:
  static constexpr double kFrameMs = 1000.0 / 30;

  // What one joint does: an entry for each frame, or a single one when it keeps still.
  struct Track {
    std::vector<Quat> rotations;
    std::vector<Vec3> positions;
  };

  // Throws std::logic_error when a track has another number of entries.
  Clip(std::string name, int frames, bool looping, std::vector<Track> tracks);

  const std::string name;
  const int frames;  // at least 1
  bool looping;      // else it holds its last frame
  const std::vector<Track>& tracks() const { return tracks_; }
  double duration() const { return frames * kFrameMs; }

  // A moment between two frames. A looping clip goes round and mixes its last frame with its first.
  struct Moment {
    int from = 0, to = 0;
    float share = 0;  // of `to`
  };
  Moment At(double ms) const;
  // Relative to the parent joint.
  JointPose PoseOf(std::size_t joint, const Moment& moment) const;

 private:
  std::vector<Track> tracks_;
};

class ClipSet : public base::Counted {
 public:
  // How many of a vertex's joints are used, the strongest first; 0 = as many as the model has.
  explicit ClipSet(int jointsPerVertex = 0) : jointsPerVertex(jointsPerVertex) {}
  const int jointsPerVertex;

  // At any time; a clip of the same name is replaced.
  void Add(const Ref<Clip>& clip);
  bool Has(std::string_view name) const { return Get(name) != nullptr; }
  Ref<Clip> Get(std::string_view name) const;  // empty when missing
  const std::vector<Ref<Clip>>& clips() const { return clips_; }

 private:
  std::vector<Ref<Clip>> clips_;
};

}  // namespace platform::draw3d
