/*
 * Combines and inverts joint poses, and builds a skeleton from its joints. The constructor goes
 * through them once, parents first: each bind pose is multiplied onto its parent's pose in model
 * space, and the inverse of the result is kept for toJoint.
 */
#include "platform/draw3d/model/skeleton.h"

#include <stdexcept>

namespace platform::draw3d {

// The conjugate undoes a rotation only if the quaternion has length 1.
JointPose JointPose::inverse() const {
  const Quat back = glm::conjugate(rotation);
  return {Turn(back, -position), back};
}

JointPose operator*(const JointPose& outer, const JointPose& inner) {
  return {outer.position + Turn(outer.rotation, inner.position), outer.rotation * inner.rotation};
}

Skeleton::Skeleton(std::string name, std::vector<Joint> joints)
    : name(std::move(name)), joints_(std::move(joints)) {
  if (joints_.size() > kMostJoints) throw std::logic_error("a skeleton has at most 128 joints");
  std::vector<JointPose> bound;
  for (std::size_t i = 0; i < joints_.size(); ++i) {
    const Joint& joint = joints_[i];
    // A joint that names itself fails too. Any negative parent makes a root.
    if (joint.parent >= static_cast<int>(i)) {
      throw std::logic_error("joint '" + joint.name + "' stands before its parent");
    }
    bound.push_back(joint.parent < 0 ? joint.bind : bound[joint.parent] * joint.bind);
    toJoint_.push_back(bound.back().inverse());
  }
}

int Skeleton::Find(std::string_view joint) const {
  for (std::size_t i = 0; i < joints_.size(); ++i) {
    if (joints_[i].name == joint) return static_cast<int>(i);
  }
  return -1;
}

}  // namespace platform::draw3d
