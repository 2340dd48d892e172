#include "content/tool/figures/shape/model.h"

#include <algorithm>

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

void LieOnGround(Model& model) {
  constexpr float kLying = 0.25f, kStanding = 0.6f;  // how far up the hips point
  for (auto& clip : model.clips)
    for (auto& frame : clip.frames) {
      const float up = (frame[0].rotation * frame[1].rotation * glm::vec3(0, 1, 0)).y;
      const float share = 1 - glm::smoothstep(kLying, kStanding, up);
      if (share <= 0) continue;
      float lowest = 0;
      for (const auto& vertex : Posed(model, frame)) lowest = std::min(lowest, vertex.position.y);
      frame[1].position.y -= lowest * share;
    }
}

void Lift(Model& model, float height) {
  for (auto& vertex : model.mesh.vertices) vertex.position.y += height;
  for (size_t i = 1; i < model.joints.size(); ++i) model.joints[i].place.y += height;
  for (auto& clip : model.clips)
    for (auto& frame : clip.frames)
      for (size_t i = 1; i < frame.size(); ++i)
        if (model.joints[i].parent == 0) frame[i].position.y += height;
}

}  // namespace content::figures
