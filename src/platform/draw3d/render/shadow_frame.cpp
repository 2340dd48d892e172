/*
 * Fits the shadow map to the overlap of two boxes, both measured along the light's axes: the part
 * of the camera's space that has shadows, and all casters. Texel size and corner are then rounded
 * to fixed steps, and the result is packed into one matrix from scene to map.
 */
#include "platform/draw3d/render/shadow_frame.h"

#include <cmath>

#include "platform/draw3d/scene/light.h"
#include "platform/draw3d/scene/mesh.h"

namespace platform::draw3d {
namespace {

constexpr int kBorder = 4;  // texels that stay empty, so that nothing is dark beyond the map

// Turns the scene so that the light travels along +z.
Mat4 ViewOf(const Light& light) {
  // A light without direction shines straight down. Near the vertical `up` changes to z, as the
  // cross product with a parallel vector would vanish. The axes are orthonormal, so the transpose
  // is the inverse.
  const float length = glm::length(light.direction);
  const Vec3 along = length > 0 ? light.direction / length : Vec3(0, -1, 0);
  const Vec3 up = std::abs(along.y) > 0.99f ? Vec3(0, 0, 1) : Vec3(0, 1, 0);
  const Vec3 right = glm::normalize(glm::cross(up, along));
  const Mat4 axes(Vec4(right, 0), Vec4(glm::cross(along, right), 0), Vec4(along, 0),
                  Vec4(0, 0, 0, 1));
  return glm::transpose(axes);
}

// The part of the picture's space between two distances, as the light sees it.
Bounds SliceOf(const Sight& sight, float from, float to, const Mat4& lightView) {
  Bounds slice;
  for (const float distance : {from, to}) {
    for (const Vec2 corner : {Vec2(-1, -1), Vec2(-1, 1), Vec2(1, -1), Vec2(1, 1)}) {
      // Undoes the projection: with projection[1][1] = 2, the upper edge at distance 100 lies at y
      // = 50.
      const Vec3 point(corner.x / sight.projection[0][0] * distance,
                       corner.y / sight.projection[1][1] * distance, distance);
      slice.Add(TransformPoint(lightView * sight.cameraTransform, point));
    }
  }
  return slice;
}

Bounds CastersOf(const DrawList& list, const Mat4& lightView) {
  Bounds all;
  for (const Piece& piece : list.casters) {
    const Bounds box = piece.mesh->box.Transformed(lightView);
    all.Add(box.min);
    all.Add(box.max);
  }
  return all;
}

// The next of a few sizes.
float StepUp(float texel) { return std::exp2(std::ceil(std::log2(texel) * 4) / 4); }

}  // namespace

std::optional<ShadowFrame> FrameShadows(const Sight& sight, const DrawList& list) {
  if (!list.shadowLight || list.casters.empty()) return {};
  const float scale = sight.projection[2][2], offset = sight.projection[3][2];
  // Solves scale + offset / z for -1 and 1, OpenGL's depth limits: scale 2 and offset -3 give near
  // 1 and far 3.
  const float near = -offset / (scale + 1), far = -offset / (scale - 1);
  const float reach = (far - near) * list.shadowLight->shadowCoverage;

  const Mat4 lightView = ViewOf(*list.shadowLight);
  const Bounds slice = SliceOf(sight, near, near + reach, lightView);
  const Bounds casters = CastersOf(list, lightView);
  const Vec2 low = glm::max(Vec2(slice.min), Vec2(casters.min));
  const Vec2 high = glm::min(Vec2(slice.max), Vec2(casters.max));
  // Also keeps a zero width from the logarithm in `StepUp`.
  if (low.x >= high.x || low.y >= high.y) return {};

  ShadowFrame frame;
  const int inner = ShadowFrame::kMapSize - 2 * kBorder;
  // `StepUp` rounds up to a quarter power of two: a span of 500 over 2039 texels is 0.245 and
  // becomes 0.25. The texel held back makes room for rounding the corner down.
  frame.texel = StepUp(std::max(high.x - low.x, high.y - low.y) / (inner - 1));
  // Whole texels only: at 0.25, low = -10.1 goes to -10.25, and the border takes it to -11.25.
  const Vec2 corner = glm::floor(low / frame.texel) * frame.texel - Vec2(kBorder * frame.texel);
  // Takes the depth of all casters, since one outside the slice can still throw a shadow into it.
  // One unit is spare at either end.
  frame.depth = casters.max.z - casters.min.z + 2;
  frame.end = near + reach;
  frame.fade = reach / 5;
  const float width = frame.texel * ShadowFrame::kMapSize;
  frame.toMap = AppendScale(AppendTranslation(lightView, -Vec3(corner, casters.min.z - 1)),
                            Vec3(1 / width, 1 / width, 1 / frame.depth));
  return frame;
}

}  // namespace platform::draw3d
