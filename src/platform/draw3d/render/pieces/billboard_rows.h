// billboard_rows.h
// The billboards of a picture. Neighbours that look alike become one piece and are drawn in one
// call.
#pragma once

#include "platform/draw2d/gpu/mesh.h"
#include "platform/draw3d/render/pieces/draw_list.h"

namespace platform::draw3d {

class BillboardRows {
 public:
  BillboardRows();

  void Clear();
  // Each row that stands together in `pieces` becomes its first piece.
  void Join(std::vector<Piece>& pieces, const Sight& sight);
  void Send();
  void Draw(const Piece& row) {
    card_.Draw(static_cast<int>(row.first), static_cast<int>(row.count));
  }

 private:
  struct Corner {
    Vec3 place, normal;
    Vec2 uv;
    Vec4 tint;
  };
  void Add(const Piece& piece, const Sight& sight);

  std::vector<Corner> corners_;
  std::vector<std::uint16_t> indices_;
  draw2d::gpu::Mesh card_;
};

}  // namespace platform::draw3d
