#include "platform/draw3d/render/shape/card_shape.h"

#include "platform/draw3d/render/shape/open_edges.h"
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
  if (shape.jointsPerVertex > 0) {
    attributes.push_back({.place = 5, .type = Type::Byte, .offset = offsetof(CardVertex, joints)});
    attributes.push_back(
        {.place = 6, .type = Type::Byte, .share = true, .offset = offsetof(CardVertex, weights)});
  }
  return attributes;
}

// Triangles of the two bands along an open edge.
constexpr std::array<std::array<int, 3>, 4> kBands = {{{0, 1, 3}, {3, 1, 4}, {2, 1, 5}, {5, 1, 4}}};

CardVertex CardVertexOf(const Vertex& vertex, Vec3 outward) {
  return {vertex.position, vertex.normal, outward, vertex.uv, vertex.joints, vertex.weights};
}

// The lowest edge of a figure: it stands on it.
bool IsSole(const OpenEdge& edge, const Shape& shape, float ground) {
  constexpr float kThick = 1;
  return shape.vertices[edge.from].position.y < ground + kThick &&
         shape.vertices[edge.to].position.y < ground + kThick;
}

std::vector<SubMesh> RunsOf(const Shape& shape) {
  if (!shape.subMeshes.empty()) return shape.subMeshes;
  return {{"", 0, static_cast<std::uint32_t>(shape.indices.size())}};
}

}  // namespace

CardShape& CardShape::Of(const Geometry& geometry) {
  if (!geometry.uploaded) geometry.uploaded = base::MakeRef<CardShape>(geometry.shape());
  auto& card = static_cast<CardShape&>(*geometry.uploaded);
  if (!card.card_.filled()) card.Fill(geometry.shape());
  return card;
}

std::size_t CardShape::bytes() { return allBytes; }

CardShape::CardShape(const Shape& shape) : card_(AttributesOf(shape), sizeof(CardVertex)) {
  bytes_ = shape.vertices.size() * sizeof(CardVertex) + shape.indices.size() * 2;
  allBytes += bytes_;
}

CardShape::~CardShape() { allBytes -= bytes_; }

void CardShape::Fill(const Shape& shape) {
  const std::vector<Vec3> outward = OutwardOf(shape);
  std::vector<CardVertex> vertices;
  vertices.reserve(shape.vertices.size());
  for (std::size_t i = 0; i < shape.vertices.size(); ++i) {
    vertices.push_back(CardVertexOf(shape.vertices[i], outward[i]));
  }
  std::vector<std::uint16_t> indices = shape.indices;
  float ground = 1e30f;
  for (const Vertex& vertex : shape.vertices) ground = std::min(ground, vertex.position.y);
  rims_.clear();
  for (const SubMesh& run : shape.jointsPerVertex > 0 ? RunsOf(shape) : std::vector<SubMesh>()) {
    const auto begin = static_cast<int>(indices.size());
    for (const OpenEdge& edge :
         OpenEdgesOf(shape, std::span(shape.indices).subspan(run.first, run.count))) {
      if (vertices.size() + 6 > Shape::kMostVertices) break;
      // A band from the edge itself and one from the pushed out surface, to where they meet.
      const auto corner = static_cast<std::uint16_t>(vertices.size());
      for (const std::uint16_t end : {edge.from, edge.to}) {
        for (const Vec3 out : {Vec3(0), outward[end] + edge.away, outward[end]}) {
          vertices.push_back(CardVertexOf(shape.vertices[end], out));
          if (IsSole(edge, shape, ground)) vertices.back().normal = Vec3(0);
        }
      }
      for (const auto& [a, b, c] : kBands) {
        for (const int step : {a, b, c, a, c, b}) {  // seen from both sides
          indices.push_back(static_cast<std::uint16_t>(corner + step));
        }
      }
    }
    rims_.push_back({run.first, begin, static_cast<int>(indices.size()) - begin});
  }
  card_.Fill(vertices, indices);
}

void CardShape::DrawRim(std::uint32_t first) {
  for (const Rim& rim : rims_) {
    if (rim.of == first && rim.count > 0) card_.Draw(rim.first, rim.count);
  }
}

}  // namespace platform::draw3d
