// rig.h
// The skeleton that all figures share. Model space is the game's: +x right, +y up, +z away from
// the viewer; a figure is described facing the viewer, so its left hand is at +x.
#pragma once
#include <glm/glm.hpp>
#include <glm/gtc/quaternion.hpp>
#include <string>
#include <vector>

namespace content::figures {

// Parents stand before their children. The right limb follows the left one joint by joint.
enum JointNumber {
  kRoot,
  kHips,
  kSpine,
  kChest,
  kNeck,
  kHead,
  kCollarL,
  kArmL,
  kForearmL,
  kHandL,
  kCollarR,
  kArmR,
  kForearmR,
  kHandR,
  kThighL,
  kShinL,
  kFootL,
  kThighR,
  kShinR,
  kFootR,
  kFixedJoints
};

struct Joint {
  std::string name;
  int parent = -1;
  glm::vec3 place{0};  // in the model, in the bind pose
  // Joints that swing by themselves (hair, tails): where their far end rests, and how they follow.
  bool swings = false;
  glm::vec3 end{0};
  float stiffness = 0;  // 0..1 a frame; low = soft
  float most = 0;       // degrees that it may swing out
};

class Rig {
 public:
  Rig();

  // Sets the place of a joint by its base name; "arm" sets armL, and armR mirrored.
  bool Place(const std::string& name, glm::vec3 place);
  void AddSwinging(const std::string& name, const std::string& parent, glm::vec3 place,
                   glm::vec3 end, float stiffness, float most);
  // The other face: a joint that the head carries. Its shape stays inside the head until it is
  // worn.
  int AddMask();
  void Scale(float size);

  // -1 when missing. "arm" finds the left one.
  int Find(const std::string& name) const;
  // The same joint on the other side; itself when there is none.
  int Mirrored(int joint) const;
  // Where the bone of a joint ends: at its child, at its swinging end, or 10 units on.
  glm::vec3 EndOf(int joint) const;

  const std::vector<Joint>& joints() const { return joints_; }
  glm::vec3 place(int joint) const { return joints_[joint].place; }

 private:
  std::vector<Joint> joints_;
};

// A joint relative to its parent. The bind pose has no rotation anywhere.
struct JointPose {
  glm::quat rotation{1, 0, 0, 0};
  glm::vec3 position{0};
};
using RigPose = std::vector<JointPose>;

// Descriptions count "forward" as positive: (x, up, forward) becomes model space.
inline glm::vec3 FromForward(float x, float up, float forward) { return {x, up, -forward}; }
// Angles as descriptions count them: pitch leans forward, yaw turns to the figure's left, roll
// leans to its left.
glm::quat Turned(float pitch, float yaw, float roll);

}  // namespace content::figures
