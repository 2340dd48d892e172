/*
 * Writes the uniform blocks of a whole picture into one buffer and leaves in each piece the places
 * where its blocks begin. Write comes first, then Send, then Bind before each draw; a new Write
 * clears the buffer, so places from the last picture no longer hold.
 */
#include "platform/draw3d/render/pieces/piece_values.h"

#include "platform/draw3d/model/animator.h"
#include "platform/draw3d/scene/mesh.h"

namespace platform::draw3d {
namespace {

constexpr std::uint32_t kNowhere = ~0u;

// GLM keeps columns, so the transposed matrix yields rows. The fourth is left out, as it is 0, 0,
// 0, 1 for a transform without perspective.
std::array<Vec4, 3> RowsOf(const Mat4& matrix) {
  const Mat4 rows = glm::transpose(matrix);
  return {rows[0], rows[1], rows[2]};
}

// A set of clips may ask for fewer joints than the vertices have.
Vec4 JointsUsed(int count) {
  // For two joints this is (1, 1, 0, 0), which silences the other weights in the shader.
  return count <= 0 ? Vec4(1) : Vec4(1, count > 1, count > 2, count > 3);
}

}  // namespace

void PieceValues::Write(const PictureBlock& picture, DrawList& list, const Sight& sight) {
  ring_.Clear();
  skins_.assign(sight.meshes.size(), kNowhere);
  skinnedMeshes_ = 0;
  picture_ = ring_.Add(picture);
  for (auto* pieces : {&list.opaque, &list.avatars, &list.blended, &list.topmost, &list.casters}) {
    for (Piece& piece : *pieces) Write(piece, sight, list.shadowLight);
  }
}

void PieceValues::Send() {
  ring_.Send();
  ring_.Bind<PictureBlock>(picture_);
}

void PieceValues::Write(Piece& piece, const Sight& sight, const Light* shadowLight) {
  PieceBlock block;
  Describe(*piece.material, piece.alpha, shadowLight, block);
  block.model = RowsOf(piece.mesh ? piece.mesh->transform : Mat4(1));
  if (piece.finish >= Finish::Changed) {
    ChangesBlock changes;
    block.counts.y = static_cast<float>(Describe(*piece.material, changes));
    piece.changes = ring_.Add(changes);
  }
  if (piece.skinned()) {
    block.jointsUsed = JointsUsed(piece.mesh->mesh->animator->clips->jointsPerVertex);
    piece.skin = SkinOf(piece, sight);
  }
  piece.values = ring_.Add(block);
}

std::uint32_t PieceValues::SkinOf(const Piece& piece, const Sight& sight) {
  // The mesh must lie in sight.meshes itself, not in a copy, as its index comes from the address.
  std::uint32_t& place = skins_[static_cast<std::size_t>(piece.mesh - sight.meshes.data())];
  if (place == kNowhere) {
    const auto joints = piece.mesh->mesh->animator->Skin(piece.mesh->blend);
    place = ring_.Add(std::as_bytes(joints));
    ++skinnedMeshes_;
  }
  return place;
}

void PieceValues::Bind(const Piece& piece) const {
  ring_.Bind<PieceBlock>(piece.values);
  if (piece.finish >= Finish::Changed) ring_.Bind<ChangesBlock>(piece.changes);
  if (piece.skinned()) ring_.Bind<SkinBlock>(piece.skin);
}

}  // namespace platform::draw3d
