#include "content/tool/figures/shape/model.h"

#include <algorithm>
#include <limits>

namespace content::figures {

void Turn(Model& model, float degrees) {
  const auto turn = glm::angleAxis(glm::radians(degrees), glm::vec3(0, 1, 0)),
             back = glm::conjugate(turn);
  for (auto& vertex : model.mesh.vertices) {
    vertex.position = turn * vertex.position;
    vertex.normal = turn * vertex.normal;
  }
  for (auto& joint : model.joints) joint.place = turn * joint.place;
  for (auto& clip : model.clips)
    for (auto& frame : clip.frames)
      for (auto& pose : frame) pose = {turn * pose.rotation * back, turn * pose.position};
}

std::vector<Vertex> Posed(const Model& model, const RigPose& pose) {
  auto vertices = model.mesh.vertices;
  if (pose.empty()) return vertices;
  std::vector<glm::quat> turns(pose.size());
  std::vector<glm::vec3> places(pose.size());
  for (size_t i = 0; i < pose.size(); ++i) {
    const int parent = model.joints[i].parent;
    turns[i] = parent < 0 ? pose[i].rotation : turns[parent] * pose[i].rotation;
    places[i] = parent < 0 ? pose[i].position : places[parent] + turns[parent] * pose[i].position;
  }
  for (auto& vertex : vertices) {
    glm::vec3 place{0}, normal{0};
    for (int i = 0; i < 3; ++i) {
      const int joint = vertex.joints[i];
      const float weight = vertex.weights[i] / 255.f;
      place +=
          (places[joint] + turns[joint] * (vertex.position - model.joints[joint].place)) * weight;
      normal += turns[joint] * vertex.normal * weight;
    }
    vertex.position = place;
    vertex.normal = glm::normalize(normal);
  }
  return vertices;
}

void StayAbove(Model& model, float height) {
  constexpr float kLying = 0.55f, kStanding = 0.85f;  // how far up the hips point
  constexpr float kToes = 2.5f;  // who stands is lifted by no more, as when toes press too hard
  for (auto& clip : model.clips)
    for (auto& frame : clip.frames) {
      float lowest = height;
      for (const auto& vertex : Posed(model, frame)) lowest = std::min(lowest, vertex.position.y);
      const float up = (frame[0].rotation * frame[1].rotation * glm::vec3(0, 1, 0)).y;
      const float missing = height - lowest, standing = glm::smoothstep(kLying, kStanding, up);
      frame[1].position.y += glm::mix(missing, std::min(missing, kToes), standing);
    }
}

void Stand(Model& model, float height) {
  float lowest = std::numeric_limits<float>::max();
  for (const auto& vertex : model.mesh.vertices) lowest = std::min(lowest, vertex.position.y);
  const float lift = height - lowest;
  for (auto& vertex : model.mesh.vertices) vertex.position.y += lift;
  for (size_t i = 1; i < model.joints.size(); ++i) model.joints[i].place.y += lift;
  for (auto& clip : model.clips)
    for (auto& frame : clip.frames)
      for (size_t i = 1; i < frame.size(); ++i)
        if (model.joints[i].parent == 0) frame[i].position.y += lift;
}

}  // namespace content::figures
