// skeleton.h
// The joints of a figure as it was modelled. Joint 0 is the root on the ground, joint 1 the body's
// centre; a parent stands before its children.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/ref.h"
#include "platform/draw3d/scene/space.h"

namespace platform::draw3d {

using base::Ref;

// Relative to the parent joint.
struct JointPose {
  Vec3 position{0};
  Quat rotation{1, 0, 0, 0};  // w x y z
};

struct Joint {
  std::string name;
  int parent = -1;
  JointPose bind;
};

class Skeleton : public base::Counted {
 public:
  static constexpr std::size_t kMostJoints = 128;

  // Throws std::logic_error when a parent does not stand before its child.
  Skeleton(std::string name, std::vector<Joint> joints);

  const std::string name;
  const std::vector<Joint>& joints() const { return joints_; }
  int Find(std::string_view joint) const;  // -1 when missing

  // From model space into the space of the joint as modelled.
  const Mat4& toJoint(std::size_t joint) const { return toJoint_[joint]; }

 private:
  std::vector<Joint> joints_;
  std::vector<Mat4> toJoint_;
};

}  // namespace platform::draw3d
