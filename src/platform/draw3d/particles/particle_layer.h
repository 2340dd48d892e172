// particle_layer.h
// Up to 4096 copies of one shape that fly by themselves: where each is at a moment is a function of
// its own values and the time. A layer never changes; any number of effects show it at once, each
// at its own place and time.
#pragma once

#include "platform/draw3d/particles/particle_nodes.h"
#include "platform/draw3d/shape/geometry.h"

namespace platform::draw3d {

class ParticleLayer : public base::Counted {
 public:
  static constexpr int kMost = 4096;

  struct Times {
    particles::Spread start, duration, delay;  // seconds, in x
    bool usesDuration = false, usesLooping = false;
  };
  struct Parts {
    Shape shape;  // of one particle
    int count = 1;
    Times times;
    std::vector<particles::Node> nodes;
    std::vector<Mat4> copies = {};  // none, or one for each particle: its shape is made so
    std::vector<Vec4> cells = {};   // likewise: x, y, width and height of its part of the picture
    float bounds = 100;             // how far they get
  };
  // Throws std::logic_error for a layer beyond the limits.
  explicit ParticleLayer(Parts parts);

  const Parts& parts() const { return parts_; }
  bool scrolls() const { return scrolls_; }  // the picture wraps within its part
  const Vec4& sheet() const { return sheet_; }
  const particles::Follow* follow() const { return follow_; }

  // How a particle looks at a moment.
  struct Pose {
    Vec3 offset{0}, motion{0};  // the way it flies, of any length
    Vec3 scale{1};
    Quat turn{1, 0, 0, 0};
    const particles::Billboard* billboard = nullptr;
    bool heads = false;
    particles::Tint tint;
    Vec4 part{0, 0, 1, 1};  // of the picture: coordinates are multiplied, then moved
  };
  // False while it is hidden. `time` is that of the layer, in seconds.
  bool PoseOf(int particle, float time, Pose& pose) const;
  // Counts its lives; below 0: none has begun.
  int LifeOf(int particle, float time) const;

 private:
  bool Moment(int particle, float time, float& t, float& f) const;

  Parts parts_;
  bool scrolls_ = false;
  Vec4 sheet_{0, 0, 1, 1};
  const particles::Follow* follow_ = nullptr;
};

}  // namespace platform::draw3d
