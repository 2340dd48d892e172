/*
 * Builds a camera-facing card of four corners and six indices for each billboard and shortens the
 * list of pieces so that a run of similar ones is one range of indices. Join appends to arrays
 * that last until Clear, and Send has to follow it before the ranges can be drawn.
 */
#include "platform/draw3d/render/pieces/billboard_rows.h"

#include "platform/draw3d/scene/billboard.h"

namespace platform::draw3d {
namespace {

// Indices have 16 bits and a card has four corners, so 16384 cards use up the numbers to 65535.
constexpr std::size_t kMost = 65536 / 4;  // more than anyone sees; the rest is left out

}  // namespace

BillboardRows::BillboardRows()
    : card_({{.place = 0, .numbers = 3, .offset = offsetof(Corner, place)},
             {.place = 1, .numbers = 3, .offset = offsetof(Corner, normal)},
             {.place = 2, .numbers = 2, .offset = offsetof(Corner, uv)},
             {.place = 4, .numbers = 4, .offset = offsetof(Corner, tint)}},
            sizeof(Corner), draw2d::gpu::Mesh::Filled::Often) {}

void BillboardRows::Clear() {
  corners_.clear();
  indices_.clear();
}

void BillboardRows::Join(std::vector<Piece>& pieces, const Sight& sight) {
  std::size_t kept = 0;
  for (const Piece& piece : pieces) {
    if (!piece.billboard) {
      pieces[kept++] = piece;
      continue;
    }
    if (corners_.size() / 4 >= kMost) continue;
    const std::size_t first = indices_.size();
    Add(piece, sight);
    // Only the piece kept last can take this one in, which leaves the drawing order as it was.
    // Three alike in a row become one piece with a count of 18.
    Piece* row = kept > 0 ? &pieces[kept - 1] : nullptr;
    if (!row || !row->billboard || !LookAlike(*row->material, *piece.material)) {
      row = &(pieces[kept++] = piece);
      row->first = static_cast<std::uint32_t>(first);
      row->count = 0;
    }
    row->count += static_cast<std::uint32_t>(indices_.size() - first);
  }
  pieces.erase(pieces.begin() + static_cast<std::ptrdiff_t>(kept), pieces.end());
}

void BillboardRows::Add(const Piece& piece, const Sight& sight) {
  const Sight::SeenBillboard& seen = *piece.billboard;
  const Vec3 right = glm::normalize(Vec3(sight.cameraTransform[0])) * seen.size.x / 2.0f;
  const Vec3 up = glm::normalize(Vec3(sight.cameraTransform[1])) * seen.size.y / 2.0f;
  // The camera looks along its third column, so the normal points back at the viewer.
  const Vec3 front = -glm::normalize(Vec3(sight.cameraTransform[2]));
  const Vec4 tint(0, 0, 0, piece.alpha * piece.material->alpha());
  const auto at = static_cast<std::uint16_t>(corners_.size());
  // Clockwise from the top left, as the two triangles below expect: the second card gets 4, 5, 6
  // and 4, 6, 7.
  const std::array<Vec3, 4> ways = {up - right, up + right, right - up, -right - up};
  for (std::size_t i = 0; i < ways.size(); ++i) {
    const draw2d::Point& uv = seen.billboard->corners[i];
    corners_.push_back({seen.center + ways[i], front, {uv.x, uv.y}, tint});
  }
  for (const int corner : {0, 1, 2, 0, 2, 3}) {
    indices_.push_back(static_cast<std::uint16_t>(at + corner));
  }
}

void BillboardRows::Send() {
  if (!indices_.empty()) card_.Fill(corners_, indices_);
}

}  // namespace platform::draw3d
