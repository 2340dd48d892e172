// model.h
// What a ".ad3" file holds: a mesh, its skeleton and its clips. Without joints it is stiff.
#pragma once
#include <array>
#include <cstdint>
#include <string>
#include <vector>

#include "content/tool/figures/motion/rig.h"

namespace content::figures {

struct Vertex {
  glm::vec3 position{0}, normal{0};
  glm::vec2 uv{0};
  std::array<uint8_t, 3> joints{};
  std::array<uint8_t, 3> weights{255, 0, 0};  // falling, sum 255
};

struct SubMesh {
  std::string name;
  uint32_t first = 0, count = 0;  // indices
};

struct Mesh {
  std::string name = "body";
  std::vector<Vertex> vertices;
  std::vector<uint16_t> indices;  // front faces run clockwise
  std::vector<SubMesh> parts;
};

struct Clip {
  std::string name;
  bool loops = false;
  std::vector<RigPose> frames;  // 30 a second
};

struct Model {
  Mesh mesh;
  std::vector<Joint> joints;
  std::vector<Clip> clips;
};

// Turns the whole model about the vertical axis, by the game's rule for angles.
void Turn(Model& model, float degrees);
// Moves the whole figure up until its soles are so far above the ground, where its root stays.
void Stand(Model& model, float height);
// Lifts the figure in each frame of its clips until no part is lower than that.
void StayAbove(Model& model, float height);
// The vertices of the mesh in a pose; an empty one is the bind pose.
std::vector<Vertex> Posed(const Model& model, const RigPose& pose);

}  // namespace content::figures
