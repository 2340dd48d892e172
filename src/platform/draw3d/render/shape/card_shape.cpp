/*
 * Keeps one copy of a geometry for the card, hung on the geometry itself. `Of` is the way in: it
 * creates the copy if there is none and fills it whenever the card's mesh is empty, so callers
 * should fetch it anew for each draw.
 */
#include "platform/draw3d/render/shape/card_shape.h"

#include "platform/draw3d/render/shape/outward.h"

namespace platform::draw3d {
namespace {

std::size_t allBytes = 0;

struct CardVertex {
  Vec3 place, normal, outward;
  Vec2 uv;
  std::array<std::uint8_t, 4> joints, weights;
};

std::vector<draw2d::gpu::Attribute> AttributesOf(const Shape& shape) {
  using Type = draw2d::gpu::Attribute::Type;
  std::vector<draw2d::gpu::Attribute> attributes = {
      {.place = 0, .numbers = 3, .offset = offsetof(CardVertex, place)},
      {.place = 1, .numbers = 3, .offset = offsetof(CardVertex, normal)},
      {.place = 2, .numbers = 2, .offset = offsetof(CardVertex, uv)},
      {.place = 3, .numbers = 3, .offset = offsetof(CardVertex, outward)}};
  // Rigid shapes leave these two out, though their bytes still stand in each vertex and count in
  // the stride.
  if (shape.jointsPerVertex > 0) {
    attributes.push_back({.place = 5, .type = Type::Byte, .offset = offsetof(CardVertex, joints)});
    attributes.push_back(
        {.place = 6, .type = Type::Byte, .share = true, .offset = offsetof(CardVertex, weights)});
  }
  return attributes;
}

}  // namespace

CardShape& CardShape::Of(const Geometry& geometry) {
  if (!geometry.uploaded) geometry.uploaded = base::MakeRef<CardShape>(geometry.shape());
  // The cast holds only as long as nothing but a `CardShape` is put into `uploaded`.
  auto& card = static_cast<CardShape&>(*geometry.uploaded);
  if (!card.card_.filled()) card.Fill(geometry.shape());
  return card;
}

std::size_t CardShape::bytes() { return allBytes; }

CardShape::CardShape(const Shape& shape) : card_(AttributesOf(shape), sizeof(CardVertex)) {
  // Indices take two bytes each. The sum is fixed here and not in `Fill`, so filling again after a
  // loss does not count twice, and the destructor takes off exactly what was added.
  bytes_ = shape.vertices.size() * sizeof(CardVertex) + shape.indices.size() * 2;
  allBytes += bytes_;
}

CardShape::~CardShape() { allBytes -= bytes_; }

void CardShape::Fill(const Shape& shape) {
  outward_ = OutwardOf(shape);
  std::vector<CardVertex> vertices;
  vertices.reserve(shape.vertices.size());
  for (std::size_t i = 0; i < shape.vertices.size(); ++i) {
    const Vertex& from = shape.vertices[i];
    // The order must be that of the members of `CardVertex`.
    vertices.push_back(
        {from.position, from.normal, outward_[i], from.uv, from.joints, from.weights});
  }
  card_.Fill(vertices, shape.indices);
}

}  // namespace platform::draw3d
