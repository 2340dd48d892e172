// card_shape.h
// The copy of a geometry on the graphics card. It is made at the first draw, and again after the
// graphics context was lost.
#pragma once

#include "platform/draw2d/gpu/mesh.h"
#include "platform/draw3d/shape/geometry.h"

namespace platform::draw3d {

class CardShape : public base::Counted {
 public:
  static CardShape& Of(const Geometry& geometry);
  static std::size_t bytes();  // of all that are there

  explicit CardShape(const Shape& shape);
  ~CardShape() override;

  // See `OutwardOf`: for those who pose the shape themselves.
  const std::vector<Vec3>& outward() const { return outward_; }

  void Draw(std::uint32_t first, std::uint32_t count) {
    card_.Draw(static_cast<int>(first), static_cast<int>(count));
  }

 private:
  void Fill(const Shape& shape);

  std::size_t bytes_ = 0;
  std::vector<Vec3> outward_;
  draw2d::gpu::Mesh card_;
};

}  // namespace platform::draw3d
