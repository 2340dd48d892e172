/*
 * Turns vertices, triangles and joint pulls taken from other formats into a finished ModelPart.
 * CheckRoom belongs before vertices are added, Bind and AddNormals fill in the vertices, and
 * MakePart comes last, since it moves the shape into its Geometry. Bind puts the strongest pull
 * into slot 0, and the joint check in MakePart relies on that to find vertices without any pull.
 */
#include "platform/draw3d/model/formats/parts.h"

#include <algorithm>

#include "platform/draw3d/model/checks.h"

namespace platform::draw3d {
namespace {

constexpr std::uint8_t kWhole = 255;  // what the weights of a vertex add up to

void CheckJoints(Shape& shape, std::size_t joints) {
  for (Vertex& vertex : shape.vertices) {
    if (vertex.weights[0] == 0) vertex.weights[0] = kWhole;  // nobody pulls it: it follows the root
    // Unused slots are checked as well, so they too must hold the number of an existing joint.
    for (const std::uint8_t joint : vertex.joints) {
      Check(joint < joints, "a vertex on joint {} of {}", joint, joints);
    }
  }
}

}  // namespace

// Pulls of 2, 1 and 1 have shares 0.5, 0.25 and 0.25. The weaker two become 63 each (63.75 cut
// off), and the strongest gets the remaining 129, so the sum is exactly 255.
void Bind(Vertex& vertex, std::vector<Pull> pulls) {
  const std::size_t used = std::min(pulls.size(), vertex.joints.size());
  std::partial_sort(pulls.begin(), pulls.begin() + std::ptrdiff_t(used), pulls.end(),
                    [](const Pull& a, const Pull& b) { return a.weight > b.weight; });
  double sum = 0;
  for (std::size_t i = 0; i < used; ++i) sum += std::max(0.0f, pulls[i].weight);
  // Without a positive pull the vertex stays as it was. If its first weight is 0, MakePart later
  // sets that to 255.
  if (sum <= 0) return;
  int left = kWhole;
  for (std::size_t i = used; i-- > 0;) {  // what rounding leaves goes to the strongest
    const double share = std::max(0.0f, pulls[i].weight) / sum;
    const int weight = i == 0 ? left : static_cast<int>(share * kWhole);
    left -= weight;
    if (weight == 0) continue;
    // Must come before the cast to 8 bits, which would turn joint 256 into joint 0.
    Check(pulls[i].joint < Skeleton::kMostJoints, "a vertex on joint {}; there may be {}",
          pulls[i].joint, Skeleton::kMostJoints);
    vertex.joints[i] = static_cast<std::uint8_t>(pulls[i].joint);
    vertex.weights[i] = static_cast<std::uint8_t>(weight);
  }
}

void CheckRoom(const Shape& shape, std::size_t vertices) {
  const std::size_t all = shape.vertices.size() + vertices;
  Check(all <= Shape::kMostVertices, "{} vertices; a mesh has at most {}", all,
        Shape::kMostVertices);
}

void AddNormals(Shape& shape, std::size_t first) {
  for (std::size_t i = first; i < shape.vertices.size(); ++i) shape.vertices[i].normal = Vec3(0);
  for (std::size_t i = 0; i + 2 < shape.indices.size(); i += 3) {
    // The first corner decides for the whole triangle, so its three corners must lie on the same
    // side of `first`.
    if (shape.indices[i] < first) continue;
    Vertex& a = shape.vertices[shape.indices[i]];
    Vertex& b = shape.vertices[shape.indices[i + 1]];
    Vertex& c = shape.vertices[shape.indices[i + 2]];
    // As long as the triangle is large, so that a large one counts for more.
    const Vec3 normal = glm::cross(b.position - a.position, c.position - a.position);
    for (Vertex* vertex : {&a, &b, &c}) vertex->normal += normal;
  }
  for (std::size_t i = first; i < shape.vertices.size(); ++i) {
    Vec3& normal = shape.vertices[i].normal;
    const float length = glm::length(normal);
    // A vertex without triangles, or with flat ones only, has a sum of length 0. It points up
    // instead of being divided by zero.
    normal = length > 0 && std::isfinite(length) ? normal / length : Vec3(0, 1, 0);
  }
}

ModelPart MakePart(std::string name, Shape shape, Ref<Skeleton> skeleton) {
  Check(!shape.vertices.empty(), "mesh '{}' has no vertices", name);
  Check(shape.subMeshes.size() <= Shape::kMostSubMeshes, "mesh '{}' has {} materials of at most {}",
        name, shape.subMeshes.size(), Shape::kMostSubMeshes);
  // Must precede the joint check, which would otherwise reach through an empty skeleton.
  if (!skeleton) shape.jointsPerVertex = 0;
  if (shape.jointsPerVertex > 0) {
    ReadAt("mesh '" + name + "'", [&] { CheckJoints(shape, skeleton->joints().size()); });
  }
  return {.name = std::move(name),
          .geometry = base::MakeRef<Geometry>(std::move(shape)),
          .skeleton = std::move(skeleton),
          .clips = {}};
}

}  // namespace platform::draw3d
