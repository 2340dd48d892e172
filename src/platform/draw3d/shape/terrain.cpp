/*
 * Turns the red of a bitmap into a net of heights, normals and texture places. ShowSelf builds the
 * net when there is a material but no geometry yet; ScaleUV drops it, so the next such showing
 * builds it anew.
 */
#include "platform/draw3d/shape/terrain.h"

#include <algorithm>
#include <cmath>

#include "platform/draw2d/texture/bitmap.h"
#include "platform/draw3d/material/material.h"
#include "platform/draw3d/shape/primitives.h"

namespace platform::draw3d {
namespace {

// One row and one column of points more than segments still fit into a shape.
constexpr int kMostSegments = 254;

// Share 1 meets the last pixel, not one beyond it: of 256 pixels, 0.5 gives 127.5, rounded to 128.
int PixelAt(float share, int pixels) {
  return static_cast<int>(std::lround(share * static_cast<float>(pixels - 1)));
}

}  // namespace

// At least 1 segment, as Build divides by the counts; at 254 each way there are 255 * 255 = 65025
// vertices.
Terrain::Terrain(Ref<draw2d::Bitmap> heights, float width, float height, float depth, int segmentsW,
                 int segmentsH)
    : heights_(std::move(heights)),
      size_(width, height, depth),
      segmentsW_(std::clamp(segmentsW, 1, kMostSegments)),
      segmentsH_(std::clamp(segmentsH, 1, kMostSegments)) {}

Terrain::~Terrain() = default;

void Terrain::ScaleUV(float u, float v) {
  uvScale_ = {u, v};
  geometry.reset();
}

Ref<Node> Terrain::CloneSelf() const {
  auto copy = base::MakeRef<Terrain>(heights_, size_.x, size_.y, size_.z, segmentsW_, segmentsH_);
  CopyTo(*copy);
  // Set directly, since ScaleUV would drop any geometry the copy holds.
  copy->uvScale_ = uvScale_;
  return copy;
}

void Terrain::ShowSelf(Sight& sight, const Mat4& transform, float blend) {
  if (material && !geometry) geometry = base::MakeRef<Geometry>(Build());
  Mesh::ShowSelf(sight, transform, blend);
}

Shape Terrain::Build() const {
  Shape shape;
  const Vec2 step(1.0f / static_cast<float>(segmentsW_), 1.0f / static_cast<float>(segmentsH_));
  const auto place = [&](float u, float v) {
    u = std::clamp(u, 0.0f, 1.0f);
    v = std::clamp(v, 0.0f, 1.0f);
    const std::uint32_t pixel =
        heights_->Get(PixelAt(u, heights_->width()), PixelAt(v, heights_->height()));
    // Red 51 of 255 is 0.2, so a height of 20 gives y = 4. Red 0 lies at y = 0.
    const float red = static_cast<float>(pixel >> 16 & 0xFF) / 255;
    return Vec3(u - 0.5f, red, 0.5f - v) * size_;
  };
  for (int row = 0; row <= segmentsH_; ++row) {
    for (int column = 0; column <= segmentsW_; ++column) {
      const float u = static_cast<float>(column) * step.x, v = static_cast<float>(row) * step.y;
      // The slope between the neighbours on both sides. At the rim `place` clamps one of them to
      // the point itself, which shortens the vector but still gives a direction.
      const Vec3 right = place(u + step.x, v) - place(u - step.x, v);
      const Vec3 up = place(u, v - step.y) - place(u, v + step.y);
      shape.vertices.push_back(
          {place(u, v), glm::normalize(glm::cross(up, right)), Vec2(u, v) * uvScale_});
    }
  }
  JoinRows(shape, segmentsW_, segmentsH_);
  return shape;
}

}  // namespace platform::draw3d
