/*
 * Places the shape of each living particle in the scene on the processor, so that layers with
 * similar materials can share one draw call. Join walks the pieces, the first Add goes through the
 * particles of a layer, and the second writes the corners and indices of one. Everything gathers
 * in shared arrays until Clear, along with a count of particles and an estimate of the area they
 * cover. Send has to come after the last Join, as the pieces hold ranges of these arrays.
 */
#include "platform/draw3d/render/pieces/particle_rows.h"

#include <algorithm>
#include <cmath>

#include "platform/draw3d/particles/particle_mesh.h"

namespace platform::draw3d {
namespace {

constexpr std::size_t kMostCorners = 400'000;  // more than anyone sees; the rest is left out

// Normalising a way of no length would give NaN, which would spread to all corners.
Vec3 UnitOr(Vec3 way, Vec3 other) {
  const float length = glm::length(way);
  return length > 1e-6f ? way / length : other;
}

// Columns: where +x, +y and +z of a particle point in the scene.
using Frame = glm::mat3;

// Without an axis the particle faces the camera fully. With one, it keeps that axis upright and
// only turns about it; seen right along the axis, the cross product vanishes and the camera's own
// right steps in.
Frame FacingCamera(const Sight& sight, const particles::Billboard& billboard, const Frame& stand) {
  const Frame camera(sight.cameraTransform);
  if (billboard.axis == Vec3(0)) return camera;
  const Vec3 up = UnitOr(stand * billboard.axis, camera[1]);
  const Vec3 right = UnitOr(glm::cross(up, camera[2]), camera[0]);
  return {right, up, glm::cross(right, up)};
}

// Turned so that +x points along the way, within the picture that faces the viewer.
Frame Heading(const Frame& facing, Vec3 way) {
  // Only the part of the way within the picture counts. Motion along the second axis gives cos 0
  // and sin 1, so +x takes the place of +y; motion straight at the viewer leaves the frame
  // unturned.
  const float x = glm::dot(facing[0], way), y = glm::dot(facing[1], way);
  const float length = std::sqrt(x * x + y * y);
  if (length < 1e-6f) return facing;
  const float cos = x / length, sin = y / length;
  return {facing[0] * cos + facing[1] * sin, facing[1] * cos - facing[0] * sin, facing[2]};
}

// The same in space: upright as far as possible.
Frame Heading(Vec3 way) {
  const Vec3 x = UnitOr(way, {1, 0, 0});
  // A way straight up or down has no cross product with the vertical, so z is fixed instead.
  const Vec3 z = UnitOr(glm::cross(x, Vec3(0, 1, 0)), {0, 0, 1});
  return {x, glm::cross(z, x), z};
}

// Twice the area of a shape that lies in the plane of x and y; below 0: it doesn't.
float FlatTwice(const ParticleLayer::Parts& parts) {
  if (!parts.copies.empty()) return -1;
  const auto& vertices = parts.shape.vertices;
  for (const Vertex& vertex : vertices) {
    if (vertex.position.z != 0) return -1;
  }
  float twice = 0;
  const auto& indices = parts.shape.indices;
  for (std::size_t i = 0; i + 2 < indices.size(); i += 3) {
    const Vec3& a = vertices[indices[i]].position;
    twice += std::abs(glm::cross(vertices[indices[i + 1]].position - a,
                                 vertices[indices[i + 2]].position - a)
                          .z);
  }
  return twice;
}

// Adding a half rounds to the nearest: 0.5 becomes 32768, and 1 stays within 16 bits at 65535.
std::uint16_t Share(float value) {
  return static_cast<std::uint16_t>(std::clamp(value, 0.0f, 1.0f) * 65535 + 0.5f);
}

}  // namespace

ParticleRows::ParticleRows()
    : card_({{.place = 0, .numbers = 3, .offset = offsetof(Corner, place)},
             {.place = 1, .numbers = 2, .offset = offsetof(Corner, uv)},
             {.place = 2, .numbers = 4, .offset = offsetof(Corner, tint)},
             {.place = 3, .numbers = 3, .offset = offsetof(Corner, more)},
             {.place = 4,
              .numbers = 4,
              .type = draw2d::gpu::Attribute::Type::Short,
              .share = true,
              .offset = offsetof(Corner, part)}},
            sizeof(Corner), draw2d::gpu::Mesh::Filled::Often) {}

void ParticleRows::Clear() {
  corners_.clear();
  indices_.clear();
  count_ = 0;
  area_ = 0;
}

void ParticleRows::Join(std::vector<Piece>& pieces, const Sight& sight) {
  std::size_t kept = 0;
  for (const Piece& piece : pieces) {
    if (!piece.particles) {
      pieces[kept++] = piece;
      continue;
    }
    const std::size_t first = indices_.size();
    Add(piece, sight);
    // A layer without a visible particle leaves no piece and doesn't part its neighbours.
    if (indices_.size() == first) continue;
    const auto scrolls = [](const Piece& one) { return one.particles->mesh->layer->scrolls(); };
    Piece* row = kept > 0 ? &pieces[kept - 1] : nullptr;
    // Layers that scroll carry other texture coordinates than those that don't, so the two can't
    // share a row.
    if (!row || !row->particles || scrolls(*row) != scrolls(piece) ||
        !LookAlike(*row->material, *piece.material)) {
      row = &(pieces[kept++] = piece);
      row->first = static_cast<std::uint32_t>(first);
      row->count = 0;
    }
    row->count += static_cast<std::uint32_t>(indices_.size() - first);
  }
  pieces.erase(pieces.begin() + static_cast<std::ptrdiff_t>(kept), pieces.end());
}

void ParticleRows::Add(const Piece& piece, const Sight& sight) {
  const Sight::SeenParticles& seen = *piece.particles;
  const ParticleLayer& layer = *seen.mesh->layer;
  const Material& material = *piece.material;
  // A texture brings its own colours, so the material's colour counts only without one.
  const std::uint32_t rgb = material.texture ? 0xFFFFFF : material.color.value_or(0xFFFFFF);
  const Vec3 colour = Vec3(rgb >> 16 & 0xFF, rgb >> 8 & 0xFF, rgb & 0xFF) / 255.0f;
  const bool isLight =
      material.blendMode == BlendMode::Add || material.blendMode == BlendMode::Screen;
  const Vec4& sheet = layer.sheet();
  Corner corner{.part = {Share(sheet.x), Share(sheet.y), Share(sheet.z), Share(sheet.w)}};
  ParticleLayer::Pose pose;
  Stand stand(seen.transform);
  const float flat = FlatTwice(layer.parts());
  for (int i = 0; i < layer.parts().count; ++i) {
    if (!layer.PoseOf(i, seen.time, pose)) continue;
    // Tested before a particle is added, so the limit holds; the particles already written stay.
    if (corners_.size() + layer.parts().shape.vertices.size() > kMostCorners) return;
    const float alpha = std::clamp(pose.tint.factor.a + pose.tint.offset.a, 0.0f, 1.0f) *
                        piece.alpha * material.alpha();
    // Colours are premultiplied. An alpha of 0 for Add and Screen means that, under premultiplied
    // blending, the particle adds light and covers nothing.
    corner.tint = Vec4(colour * Vec3(pose.tint.factor), isLight ? 0 : 1) * alpha;
    corner.more = Vec3(pose.tint.offset) * alpha;
    // A layer that follows leaves each particle in the transform of its birth; otherwise all share
    // that of the layer.
    if (layer.follow()) stand = Stand(seen.mesh->BirthOf(i));
    Add(layer, pose, i, stand, corner, sight, flat);
  }
}

ParticleRows::Stand::Stand(const Mat4& transform)
    : transform(transform),
      own(transform),
      size(glm::length(own[0]), glm::length(own[1]), glm::length(own[2])) {}

void ParticleRows::Add(const ParticleLayer& layer, const ParticleLayer::Pose& pose, int particle,
                       const Stand& stand, const Corner& colours, const Sight& sight, float flat) {
  const Vec3 center = TransformPoint(stand.transform, pose.offset);
  Frame frame = stand.own;
  if (pose.billboard) {
    frame = FacingCamera(sight, *pose.billboard, stand.own);
    if (pose.heads) frame = Heading(frame, stand.own * pose.motion);
    // The facing frame has lost the scale of the stand, so it is put back here; the other branch
    // keeps it through `stand.own`.
    frame = {frame[0] * stand.size.x, frame[1] * stand.size.y, frame[2] * stand.size.z};
  } else if (pose.heads) {
    frame = stand.own * Heading(pose.motion);
  }
  if (pose.turn.w != 1) frame = frame * glm::mat3_cast(pose.turn);
  // Scaling the columns last means that a vertex is scaled first, then turned, then placed.
  frame = {frame[0] * pose.scale.x, frame[1] * pose.scale.y, frame[2] * pose.scale.z};

  const ParticleLayer::Parts& parts = layer.parts();
  const auto index = static_cast<std::size_t>(particle);
  const Mat4* copy = parts.copies.empty() ? nullptr : &parts.copies[index];
  // The picture's part: of a sheet the shader takes it, when the picture wraps.
  const Vec4 sheet = layer.scrolls() ? Vec4(0, 0, 1, 1) : layer.sheet();
  // The pose's part lies within the sheet's: sheet (0.5, 0, 0.5, 0.5) and part (0.5, 0, 0.5, 1)
  // give a size of (0.25, 0.5) from (0.75, 0).
  const Vec2 uvSize = Vec2(pose.part.z, pose.part.w) * Vec2(sheet.z, sheet.w);
  const Vec2 uvFrom = Vec2(pose.part) * Vec2(sheet.z, sheet.w) + Vec2(sheet);

  const std::size_t first = corners_.size(), firstIndex = indices_.size();
  corners_.insert(corners_.end(), parts.shape.vertices.size(), colours);
  // Taken after the insertion, which may move the array. Tint, offset and sheet are already
  // copied, so the loop fills in only place and coordinates.
  Corner* corner = &corners_[first];
  const Vec3 right = frame[0], up = frame[1], deep = frame[2];
  for (const Vertex& vertex : parts.shape.vertices) {
    const Vec3 at = copy ? TransformPoint(*copy, vertex.position) : vertex.position;
    corner->place = {center.x + right.x * at.x + up.x * at.y + deep.x * at.z,
                     center.y + right.y * at.x + up.y * at.y + deep.y * at.z,
                     center.z + right.z * at.x + up.z * at.y + deep.z * at.z};
    corner->uv = vertex.uv * uvSize + uvFrom;
    ++corner;
  }
  indices_.resize(firstIndex + parts.shape.indices.size());
  std::uint32_t* to = &indices_[firstIndex];
  for (const std::uint16_t place : parts.shape.indices) {
    *to++ = static_cast<std::uint32_t>(first) + place;
  }
  ++count_;

  const Vec3 ahead(sight.cameraTransform[2]);
  const float distance = glm::dot(center - Vec3(sight.cameraTransform[3]), ahead);
  // What lies behind the camera is counted but covers no area.
  if (distance <= 0) return;
  // The picture is 2 high in clip space, hence the half: a projection of 2 at a distance of 10
  // gives 0.1, so a square of side 1 facing the viewer covers 0.01 square heights.
  const float lines = sight.projection[1][1] / 2 / distance;  // heights of the picture in a unit
  const float twice = flat >= 0
                          ? flat * std::abs(glm::dot(glm::cross(frame[0], frame[1]), ahead))
                          : TwiceSeen(parts.shape, first, ahead);
  area_ += twice / 2 * lines * lines;
}

// Projects each placed triangle onto the picture's plane. Without the absolute value, front and
// back faces would cancel out.
float ParticleRows::TwiceSeen(const Shape& shape, std::size_t first, Vec3 ahead) const {
  float twice = 0;
  for (std::size_t i = 0; i + 2 < shape.indices.size(); i += 3) {
    const Vec3& a = corners_[first + shape.indices[i]].place;
    twice += std::abs(glm::dot(glm::cross(corners_[first + shape.indices[i + 1]].place - a,
                                          corners_[first + shape.indices[i + 2]].place - a),
                               ahead));
  }
  return twice;
}

void ParticleRows::Send() {
  if (!indices_.empty()) card_.Fill(corners_, indices_);
}

}  // namespace platform::draw3d
