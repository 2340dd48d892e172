#include "content/tool/figures/shape/mesh_builder.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <tuple>

namespace content::figures {

namespace {

// Weights as bytes whose sum is exactly 255.
void SetPulls(Vertex& vertex, const std::vector<Pull>& pulls) {
  float sum = 0;
  for (const auto& pull : pulls) sum += pull.weight;
  int left = 255;
  for (size_t i = pulls.size(); i-- > 1;) {
    vertex.joints[i] = pulls[i].joint;
    vertex.weights[i] =
        static_cast<uint8_t>(pulls[i].weight / sum * 255);  // rounded down: weights must fall
    left -= vertex.weights[i];
  }
  vertex.joints[0] = pulls[0].joint;
  vertex.weights[0] = left;
}

// One shape: its vertices and the triangles between its rings, both ends closed.
class ShapeBuilder {
 public:
  ShapeBuilder(const Shape& shape, const Patch& patch, glm::vec2 textureSize)
      : shape_(shape),
        patch_(patch),
        textureSize_(textureSize),
        sides_(shape.rings[0].points.size() - shape.sheet) {
    for (const auto& ring : shape.rings)
      for (int side = 0; side <= sides_; ++side)
        Add(ring, ring.points[side % ring.points.size()], float(side) / sides_);
    for (size_t ring = 0; ring + 1 < shape.rings.size(); ++ring)
      for (int side = 0; side < sides_; ++side) {
        const int a = ring * (sides_ + 1) + side, b = a + sides_ + 1;
        Triangle(a, b, a + 1);
        Triangle(a + 1, b, b + 1);
      }
    if (!shape.open) {
      Close(0, false);
      Close(shape.rings.size() - 1, true);
    }
    if (Volume() < 0)
      for (size_t i = 0; i < indices.size(); i += 3) std::swap(indices[i + 1], indices[i + 2]);
    SmoothNormals();
  }

  std::vector<Vertex> vertices;
  std::vector<int> indices;

 private:
  void Add(const Ring& ring, glm::vec3 point, float u) {
    Vertex vertex{.position = point};
    vertex.uv = glm::vec2(patch_.area.x + u * patch_.area.width,
                          patch_.area.y + (1 - ring.v) * patch_.area.height) /
                textureSize_;
    SetPulls(vertex, ring.pulls);
    vertices.push_back(vertex);
  }

  void Triangle(int a, int b, int c) { indices.insert(indices.end(), {a, b, c}); }

  void Close(size_t number, bool last) {
    const auto& ring = shape_.rings[number];
    glm::vec3 middle{0};
    for (const auto& point : ring.points) middle += point / float(sides_);
    const int centre = vertices.size(), first = number * (sides_ + 1);
    Add(ring, middle, 0.5f);
    for (int side = 0; side < sides_; ++side) {
      const int a = first + side;
      last ? Triangle(a, centre, a + 1) : Triangle(a, a + 1, centre);
    }
  }

  glm::vec3 Cross(size_t i) const {
    const auto a = vertices[indices[i]].position;
    return glm::cross(vertices[indices[i + 1]].position - a, vertices[indices[i + 2]].position - a);
  }

  float Volume() const {
    float volume = 0;
    const auto from = vertices[0].position;
    for (size_t i = 0; i < indices.size(); i += 3)
      volume += glm::dot(vertices[indices[i]].position - from, Cross(i));
    return volume;
  }

  // Shared by all vertices in one place, or the inflated outline would tear at the texture's seam.
  void SmoothNormals() {
    const auto key = [](glm::vec3 p) {
      return std::tuple(std::lround(p.x * 50), std::lround(p.y * 50), std::lround(p.z * 50));
    };
    std::map<decltype(key({})), glm::vec3> sums;
    for (size_t i = 0; i < indices.size(); i += 3)
      for (int corner = 0; corner < 3; ++corner)
        sums[key(vertices[indices[i + corner]].position)] += Cross(i);
    for (auto& vertex : vertices) {
      const auto sum = sums[key(vertex.position)];
      vertex.normal = glm::length(sum) > 1e-6f ? glm::normalize(sum) : glm::vec3(0, 1, 0);
    }
  }

  const Shape& shape_;
  const Patch& patch_;
  glm::vec2 textureSize_;
  int sides_;
};

}  // namespace

Mesh BuildMesh(const Figure& figure, glm::vec2 textureSize) {
  Mesh mesh;
  std::vector<std::string> parts;
  for (const auto& shape : figure.shapes)
    if (std::find(parts.begin(), parts.end(), shape.part) == parts.end())
      parts.push_back(shape.part);
  for (const auto& part : parts) {
    const uint32_t first = mesh.indices.size();
    for (const auto& shape : figure.shapes) {
      if (shape.part != part) continue;
      const ShapeBuilder built(shape, FindPatch(figure.patches, shape.patch), textureSize);
      for (const int index : built.indices) mesh.indices.push_back(mesh.vertices.size() + index);
      mesh.vertices.insert(mesh.vertices.end(), built.vertices.begin(), built.vertices.end());
    }
    mesh.parts.push_back({part, first, uint32_t(mesh.indices.size()) - first});
  }
  return mesh;
}

}  // namespace content::figures
