// skeleton.h
// The joints of a figure as it was modelled. Joint 0 is the root on the ground, joint 1 the body's
// centre; a parent stands before its children.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/life/ref.h"
#include "platform/draw3d/scene/space.h"

namespace platform::draw3d {

using base::Ref;

// Where a joint stands and how it is turned; joints are never scaled.
struct JointPose {
  Vec3 position{0};
  Quat rotation{1, 0, 0, 0};  // w x y z

  JointPose inverse() const;
};
// First `inner`, then `outer`: a parent's pose times that of its child.
JointPose operator*(const JointPose& outer, const JointPose& inner);

struct Joint {
  std::string name;
  int parent = -1;
  JointPose bind;  // as modelled, relative to the parent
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
  const JointPose& toJoint(std::size_t joint) const { return toJoint_[joint]; }

 private:
  std::vector<Joint> joints_;
  std::vector<JointPose> toJoint_;
};

}  // namespace platform::draw3d
