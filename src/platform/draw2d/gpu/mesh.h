// mesh.h
// Vertices and indices on the card, with the description of a vertex.
//
//   Mesh mesh({{.place = 0, .numbers = 3}, {.place = 1, .numbers = 2, .offset = 12}}, 20);
//   if (!mesh.filled()) mesh.Fill(vertices, indices);
//   mesh.Draw();
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

#include "platform/draw2d/gpu/context.h"

namespace platform::draw2d::gpu {

struct Attribute {
  enum class Type : std::uint8_t { Float, Byte, Short };  // whole numbers are without sign

  int place = 0;  // layout(location = place)
  int numbers = 4;
  Type type = Type::Float;
  bool share = false;  // whole numbers become 0 to 1
  int offset = 0;      // bytes from the start of the vertex
};

class Mesh {
 public:
  // `Often`: filled anew for every picture.
  enum class Filled { Once, Often };

  Mesh(std::vector<Attribute> attributes, int vertexBytes, Filled how = Filled::Once);

  // False at the start and after the context was lost.
  bool filled() const { return vertices_.alive() && count_ > 0; }
  void Fill(std::span<const std::byte> vertices, std::span<const std::uint16_t> indices);
  void Fill(std::span<const std::byte> vertices, std::span<const std::uint32_t> indices);
  template <class Vertex, class Index>
  void Fill(const std::vector<Vertex>& vertices, const std::vector<Index>& indices) {
    Fill(std::as_bytes(std::span(vertices)), std::span<const Index>(indices));
  }

  // Triangles: all, or `count` indices from the `first` on.
  void Draw(int first = 0, int count = -1);

 private:
  void Upload(std::span<const std::byte> vertices, std::span<const std::byte> indices);

  std::vector<Attribute> attributes_;
  int vertexBytes_;
  Filled how_;
  int count_ = 0, indexBytes_ = 2;
  Object array_{Object::Kind::VertexArray};
  Object vertices_{Object::Kind::Buffer};
  Object indices_{Object::Kind::Buffer};
};

}  // namespace platform::draw2d::gpu
