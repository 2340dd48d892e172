// animator.h
// Turns poses into joint rotations: arms and legs reach for their targets, loose joints swing.
#pragma once
#include "content/tool/figures/motion/timeline.h"
#include "content/tool/figures/shape/model.h"

namespace content::figures {

class Animator {
 public:
  explicit Animator(const Rig& rig) : rig_(rig) {}

  Clip Bake(const Timeline& timeline) const;

 private:
  // All joints in model space.
  struct Body {
    std::vector<glm::quat> turns;
    std::vector<glm::vec3> places;
  };
  struct Swing {
    glm::vec3 end{0}, speed{0};
  };

  Body Solve(const Pose& pose) const;
  void Follow(Body& body, int joint) const;
  void Limb(Body& body, int upper, glm::vec3 target, glm::vec3 bendTo, glm::vec3 restBend) const;
  void Arm(Body& body, int collar, const float* hand, float side) const;
  void Leg(Body& body, int thigh, const float* foot, float side, glm::vec3 ahead) const;
  void WearMask(Body& body, bool worn) const;
  void SwingJoints(Body& body, std::vector<Swing>& swings, bool still) const;
  RigPose Relative(const Body& body) const;

  const Rig& rig_;
};

}  // namespace content::figures
