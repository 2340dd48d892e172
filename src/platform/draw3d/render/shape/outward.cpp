#include "platform/draw3d/render/shape/outward.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <unordered_map>

namespace platform::draw3d {
namespace {

constexpr float kLongest = 2;  // sharp corners would reach very far

// Vertices that stand and move together are one corner of the shape.
struct Corner {
  Vec3 position;
  std::array<std::uint8_t, 4> joints, weights;
  bool operator==(const Corner&) const = default;
};
struct CornerHash {
  std::size_t operator()(const Corner& corner) const {
    char bytes[sizeof(Corner)];
    std::memcpy(bytes, &corner, sizeof bytes);
    return std::hash<std::string_view>()({bytes, sizeof bytes});
  }
};

// The surfaces that meet at a corner: their normals, by the angles that they take there.
struct Meeting {
  struct Face {
    Vec3 normal;
    float angle;
  };
  std::vector<Face> faces;

  Vec3 Outward() const {
    Vec3 sum(0);
    for (const Face& face : faces) sum += face.normal * face.angle;
    const float length = glm::length(sum);
    if (length < 1e-6f) return Vec3(0);
    const Vec3 way = sum / length;
    // So far that each surface is left by 1 unit, in the mean.
    float left = 0, angles = 0;
    for (const Face& face : faces) {
      left += face.angle * std::max(0.0f, glm::dot(face.normal, way));
      angles += face.angle;
    }
    return way * std::min(kLongest, angles / std::max(left, 1e-6f));
  }
};

float AngleAt(Vec3 corner, Vec3 a, Vec3 b) {
  a -= corner;
  b -= corner;
  const float lengths = glm::length(a) * glm::length(b);
  return lengths > 0 ? std::acos(std::clamp(glm::dot(a, b) / lengths, -1.0f, 1.0f)) : 0;
}

}  // namespace

std::vector<Vec3> OutwardOf(const Shape& shape) {
  std::unordered_map<Corner, Meeting, CornerHash> corners;
  const auto cornerOf = [&](const Vertex& vertex) {
    return Corner{vertex.position + Vec3(0), vertex.joints, vertex.weights};
  };
  for (std::size_t i = 0; i + 2 < shape.indices.size(); i += 3) {
    const Vertex* face[3];
    for (int k = 0; k < 3; ++k) face[k] = &shape.vertices[shape.indices[i + k]];
    for (int k = 0; k < 3; ++k) {
      const Vertex& vertex = *face[k];
      const float angle =
          AngleAt(vertex.position, face[(k + 1) % 3]->position, face[(k + 2) % 3]->position);
      corners[cornerOf(vertex)].faces.push_back({vertex.normal, angle});
    }
  }
  std::vector<Vec3> outward;
  outward.reserve(shape.vertices.size());
  for (const Vertex& vertex : shape.vertices) {
    const Vec3 way = corners[cornerOf(vertex)].Outward();
    outward.push_back(way == Vec3(0) ? vertex.normal : way);
  }
  return outward;
}

}  // namespace platform::draw3d
