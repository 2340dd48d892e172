/*
 * Skins figures on the processor. Draw looks the piece's seen mesh up in `placed_`; on a miss,
 * Pose blends the joints for its vertices, fills a card mesh and notes it there, so that later
 * pieces of the same seen mesh reuse it. Clear empties `placed_` but leaves `cards_`, so the card
 * meshes serve again in the next picture. `placed_` knows a mesh by its address alone, so Clear
 * has to come before such an address can stand for another pose.
 */
#include "platform/draw3d/render/shape/posed_shapes.h"

#include "platform/draw3d/model/animator.h"
#include "platform/draw3d/render/shape/card_shape.h"
#include "platform/draw3d/scene/mesh.h"

namespace platform::draw3d {
namespace {

// Four numbers that the processor reckons with at once.
using Four = float __attribute__((vector_size(16)));

// A joint matrix by columns, so that moving a vector takes three products and their sum, four
// lanes at a time. The fourth lane is padding. Turned leaves out `at`, which only places need.
struct Columns {
  Four x, y, z, at;

  Four Turned(const Vec3& way) const { return x * way.x + y * way.y + z * way.z; }
};

Columns ColumnsOf(const JointMatrix& rows) {
  const auto column = [&](int i) { return Four{rows[0][i], rows[1][i], rows[2][i], 0}; };
  return {column(0), column(1), column(2), column(3)};
}

using Joints = std::array<Columns, Skeleton::kMostJoints>;

// The mean of what a vertex's joints do, by their weights, which fall.
Columns Mix(const draw3d::Vertex& vertex, const Joints& joints, int jointsUsed) {
  Columns mix{};
  float all = 0;
  // The weights fall, so the first zero ends the work.
  for (int i = 0; i < jointsUsed && vertex.weights[i] > 0; ++i) {
    const float weight = vertex.weights[i];
    // The remainder keeps a wrong joint number inside the array.
    const Columns& joint = joints[vertex.joints[i] % joints.size()];
    mix.x += joint.x * weight;
    mix.y += joint.y * weight;
    mix.z += joint.z * weight;
    mix.at += joint.at * weight;
    all += weight;
  }
  // With weights 0.5, 0.3, 0.2 and two joints used, the sum is 0.8 and the shares become 0.625 and
  // 0.375. Without any weight the result is all zero rather than a division by zero.
  const float share = all > 0 ? 1 / all : 0;
  return {mix.x * share, mix.y * share, mix.z * share, mix.at * share};
}

Vec3 Three(const Four& four) { return {four[0], four[1], four[2]}; }

bool MoveAlike(const Vertex& a, const Vertex& b) {
  return a.joints == b.joints && a.weights == b.weights;
}

std::unique_ptr<draw2d::gpu::Mesh> MakeCard() {
  using Posed = PosedShapes::Vertex;
  return std::make_unique<draw2d::gpu::Mesh>(
      std::vector<draw2d::gpu::Attribute>{
          {.place = 0, .numbers = 3, .offset = offsetof(Posed, place)},
          {.place = 1, .numbers = 3, .offset = offsetof(Posed, normal)},
          {.place = 2, .numbers = 2, .offset = offsetof(Posed, uv)},
          {.place = 3, .numbers = 3, .offset = offsetof(Posed, outward)}},
      static_cast<int>(sizeof(Posed)), draw2d::gpu::Mesh::Filled::Often);
}

}  // namespace

void PosedShapes::Draw(const Piece& piece) {
  const auto placed = std::find_if(placed_.begin(), placed_.end(),
                                   [&](const auto& known) { return known.first == piece.mesh; });
  draw2d::gpu::Mesh& card = placed == placed_.end() ? Pose(*piece.mesh) : *placed->second;
  card.Draw(static_cast<int>(piece.first), static_cast<int>(piece.count));
}

draw2d::gpu::Mesh& PosedShapes::Pose(const Sight::SeenMesh& seen) {
  Animator& animator = *seen.mesh->animator;
  Joints joints{};
  const std::span<const JointMatrix> skin = animator.Skin(seen.blend);
  std::transform(skin.begin(), skin.end(), joints.begin(), ColumnsOf);
  // A set of clips may ask for fewer joints than the vertices have.
  const int asked = animator.clips->jointsPerVertex, used = asked > 0 ? std::min(asked, 4) : 4;

  const Shape& shape = seen.mesh->geometry->shape();
  const std::vector<Vec3>& outward = CardShape::Of(*seen.mesh->geometry).outward();
  vertices_.resize(shape.vertices.size());
  Columns pose{};
  for (std::size_t i = 0; i < vertices_.size(); ++i) {
    const draw3d::Vertex& from = shape.vertices[i];
    // Neighbours often hang on the same joints, and then the last mix still holds.
    if (i == 0 || !MoveAlike(from, shape.vertices[i - 1])) pose = Mix(from, joints, used);
    vertices_[i] = {Three(pose.Turned(from.position) + pose.at), Three(pose.Turned(from.normal)),
                    Three(pose.Turned(outward[i])), from.uv};
  }

  // `placed_.size()` is the number of the next free card, so this must come before the new entry.
  // The cards are held by pointer: a growing `cards_` does not move those that `placed_` points
  // to.
  if (placed_.size() == cards_.size()) cards_.push_back(MakeCard());
  draw2d::gpu::Mesh& card = *cards_[placed_.size()];
  card.Fill(vertices_, shape.indices);
  placed_.emplace_back(&seen, &card);
  return card;
}

}  // namespace platform::draw3d
