// particle_rows.h
// The particle layers of a picture, worked out on the processor into one buffer. Neighbours that
// look alike become one piece and are drawn in one call.
#pragma once

#include "platform/draw2d/gpu/mesh.h"
#include "platform/draw3d/particles/particle_layer.h"
#include "platform/draw3d/render/pieces/draw_list.h"

namespace platform::draw3d {

class ParticleRows {
 public:
  ParticleRows();

  void Clear();
  // Each row that stands together in `pieces` becomes its first piece.
  void Join(std::vector<Piece>& pieces, const Sight& sight);
  void Send();
  void Draw(const Piece& row) {
    card_.Draw(static_cast<int>(row.first), static_cast<int>(row.count));
  }

  int count() const { return count_; }  // particles that show
  // What they cover, each by itself, in squares of the picture's height.
  float area() const { return area_; }

 private:
  struct Corner {
    Vec3 place;
    Vec2 uv;
    Vec4 tint;
    Vec3 more;
    std::array<std::uint16_t, 4> part;
  };
  void Add(const Piece& piece, const Sight& sight);
  // Where a layer stands; of those that follow, where a particle was born.
  struct Stand {
    explicit Stand(const Mat4& transform);
    Mat4 transform;
    glm::mat3 own;
    Vec3 size;
  };
  // `flat`: twice the area of a shape that is a plain picture, else below 0.
  void Add(const ParticleLayer& layer, const ParticleLayer::Pose& pose, int particle,
           const Stand& stand, const Corner& colours, const Sight& sight, float flat);
  // Twice the area that the corners from `first` on cover as they are seen.
  float TwiceSeen(const Shape& shape, std::size_t first, Vec3 ahead) const;

  std::vector<Corner> corners_;
  std::vector<std::uint32_t> indices_;
  draw2d::gpu::Mesh card_;
  int count_ = 0;
  float area_ = 0;
};

}  // namespace platform::draw3d
