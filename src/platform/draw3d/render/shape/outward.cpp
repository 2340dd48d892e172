#include "platform/draw3d/render/shape/outward.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>
#include <string_view>

namespace platform::draw3d {
namespace {

constexpr float kLongest = 2;  // sharp corners would reach very far

// Vertices that stand and move together are one corner of the shape.
bool AreTogether(const Vertex& a, const Vertex& b) {
  return a.position == b.position && a.joints == b.joints && a.weights == b.weights;
}

std::size_t HashOf(Vec3 place) {
  place += Vec3(0);  // -0 is 0
  char bytes[sizeof place];
  std::memcpy(bytes, &place, sizeof place);
  return std::hash<std::string_view>()({bytes, sizeof bytes});
}

// For each vertex the first one at its corner.
std::vector<std::uint16_t> CornersOf(const std::vector<Vertex>& vertices) {
  constexpr std::uint16_t kFree = Shape::kMostVertices;
  std::vector<std::uint16_t> table(std::bit_ceil(2 * vertices.size() + 1), kFree);
  std::vector<std::uint16_t> corners;
  corners.reserve(vertices.size());
  for (const Vertex& vertex : vertices) {
    std::size_t place = HashOf(vertex.position) % table.size();
    while (table[place] != kFree && !AreTogether(vertices[table[place]], vertex)) {
      place = (place + 1) % table.size();
    }
    if (table[place] == kFree) table[place] = static_cast<std::uint16_t>(corners.size());
    corners.push_back(table[place]);
  }
  return corners;
}

float AngleAt(Vec3 corner, Vec3 a, Vec3 b) {
  a -= corner;
  b -= corner;
  const float lengths = glm::length(a) * glm::length(b);
  return lengths > 0 ? std::acos(std::clamp(glm::dot(a, b) / lengths, -1.0f, 1.0f)) : 0;
}

// For each index the angle that its triangle has there.
std::vector<float> AnglesOf(const Shape& shape) {
  std::vector<float> angles;
  angles.reserve(shape.indices.size());
  for (std::size_t i = 0; i + 2 < shape.indices.size(); i += 3) {
    const auto at = [&](std::size_t k) {
      return shape.vertices[shape.indices[i + k % 3]].position;
    };
    for (std::size_t k = 0; k < 3; ++k) angles.push_back(AngleAt(at(k), at(k + 1), at(k + 2)));
  }
  return angles;
}

// What the surfaces that meet at a corner add up to, each by the angle that it takes there.
struct Meeting {
  Vec3 way{0};
  float angles = 0;
  float left = 0;  // how far a step along `way` leaves the surfaces
};

}  // namespace

std::vector<Vec3> OutwardOf(const Shape& shape) {
  const std::vector<std::uint16_t> corners = CornersOf(shape.vertices);
  const std::vector<float> angles = AnglesOf(shape);
  std::vector<Meeting> meetings(shape.vertices.size());
  const auto forEachSurface = [&](auto use) {
    for (std::size_t i = 0; i < angles.size(); ++i) {
      const std::uint16_t index = shape.indices[i];
      use(meetings[corners[index]], shape.vertices[index].normal, angles[i]);
    }
  };
  forEachSurface([](Meeting& meeting, Vec3 normal, float angle) { meeting.way += normal * angle; });
  for (Meeting& meeting : meetings) {
    if (const float length = glm::length(meeting.way); length > 1e-6f) meeting.way /= length;
  }
  forEachSurface([](Meeting& meeting, Vec3 normal, float angle) {
    meeting.angles += angle;
    meeting.left += angle * std::max(0.0f, glm::dot(normal, meeting.way));
  });

  std::vector<Vec3> outward;
  outward.reserve(shape.vertices.size());
  for (std::size_t i = 0; i < corners.size(); ++i) {
    const Meeting& meeting = meetings[corners[i]];
    outward.push_back(meeting.left > 1e-6f
                          ? meeting.way * std::min(kLongest, meeting.angles / meeting.left)
                          : shape.vertices[i].normal);
  }
  return outward;
}

}  // namespace platform::draw3d
