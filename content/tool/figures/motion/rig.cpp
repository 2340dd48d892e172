#include "content/tool/figures/motion/rig.h"

#include <array>

namespace content::figures {

namespace {

constexpr float kLastBone = 10;  // hands, feet and the head go on in their parent's direction

struct Fixed {
  const char* name;
  int parent;
};
constexpr std::array<Fixed, kFixedJoints> kFixed{
    {{"root", -1},        {"hips", kRoot},      {"spine", kHips},    {"chest", kSpine},
     {"neck", kChest},    {"head", kNeck},      {"collarL", kChest}, {"armL", kCollarL},
     {"forearmL", kArmL}, {"handL", kForearmL}, {"collarR", kChest}, {"armR", kCollarR},
     {"forearmR", kArmR}, {"handR", kForearmR}, {"thighL", kHips},   {"shinL", kThighL},
     {"footL", kShinL},   {"thighR", kHips},    {"shinR", kThighR},  {"footR", kShinR}}};

glm::vec3 Mirror(glm::vec3 p) { return {-p.x, p.y, p.z}; }

}  // namespace

Rig::Rig() {
  for (const auto& fixed : kFixed) joints_.push_back({fixed.name, fixed.parent});
}

bool Rig::Place(const std::string& name, glm::vec3 place) {
  const int joint = Find(name);
  if (joint < 0) return false;
  joints_[joint].place = place;
  if (const int other = Mirrored(joint); other != joint) joints_[other].place = Mirror(place);
  return true;
}

void Rig::AddSwinging(const std::string& name, const std::string& parent, glm::vec3 place,
                      glm::vec3 end, float stiffness, float most) {
  joints_.push_back({name, Find(parent), place, true, end, stiffness, most});
}

int Rig::AddMask() {
  joints_.push_back({"mask", kHead, EndOf(kHead)});
  return static_cast<int>(joints_.size()) - 1;
}

void Rig::Scale(float size) {
  for (auto& joint : joints_) {
    joint.place *= size;
    joint.end *= size;
  }
}

int Rig::Find(const std::string& name) const {
  for (size_t i = 0; i < joints_.size(); ++i)
    if (joints_[i].name == name || joints_[i].name == name + "L") return static_cast<int>(i);
  return -1;
}

int Rig::Mirrored(int joint) const {
  std::string name = joints_[joint].name;
  if (name.back() != 'L' && name.back() != 'R') return joint;
  name.back() = name.back() == 'L' ? 'R' : 'L';
  const int other = Find(name);
  return other < 0 ? joint : other;
}

glm::vec3 Rig::EndOf(int joint) const {
  if (joints_[joint].swings) return joints_[joint].end;
  for (const auto& child : joints_)
    if (child.parent == joint && !child.swings) return child.place;
  return place(joint) + glm::normalize(place(joint) - place(joints_[joint].parent)) * kLastBone;
}

glm::quat Turned(float pitch, float yaw, float roll) {
  return glm::angleAxis(glm::radians(-yaw), glm::vec3(0, 1, 0)) *
         glm::angleAxis(glm::radians(-pitch), glm::vec3(1, 0, 0)) *
         glm::angleAxis(glm::radians(-roll), glm::vec3(0, 0, 1));
}

}  // namespace content::figures
