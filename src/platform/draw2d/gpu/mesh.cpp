/*
 * Brings vertices and indices to the card and draws them as triangles. Both ways to fill note the
 * size and number of the indices, then share one upload; `Draw` turns these notes into a type and
 * a byte offset. After a lost context the mesh counts as unfilled and draws nothing until its
 * owner fills it again.
 */
#include "platform/draw2d/gpu/mesh.h"

#include <GLES3/gl3.h>

namespace platform::draw2d::gpu {
namespace {

GLenum TypeOf(Attribute::Type type) {
  switch (type) {
    case Attribute::Type::Byte:
      return GL_UNSIGNED_BYTE;
    case Attribute::Type::Short:
      return GL_UNSIGNED_SHORT;
    default:
      return GL_FLOAT;
  }
}

}  // namespace

Mesh::Mesh(std::vector<Attribute> attributes, int vertexBytes, Filled how)
    : attributes_(std::move(attributes)), vertexBytes_(vertexBytes), how_(how) {}

void Mesh::Fill(std::span<const std::byte> vertices, std::span<const std::uint16_t> indices) {
  indexBytes_ = 2;
  count_ = static_cast<int>(indices.size());
  Upload(vertices, std::as_bytes(indices));
}

void Mesh::Fill(std::span<const std::byte> vertices, std::span<const std::uint32_t> indices) {
  indexBytes_ = 4;
  count_ = static_cast<int>(indices.size());
  Upload(vertices, std::as_bytes(indices));
}

void Mesh::Upload(std::span<const std::byte> vertices, std::span<const std::byte> indices) {
  const bool fresh = array_.Make();
  vertices_.Make();
  indices_.Make();
  // The vertex array comes first because it records the index buffer bound after it; otherwise
  // that binding would go to whichever array was bound before.
  glBindVertexArray(array_.id());
  glBindBuffer(GL_ARRAY_BUFFER, vertices_.id());
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices_.id());
  const GLenum usage = how_ == Filled::Often ? GL_STREAM_DRAW : GL_STATIC_DRAW;
  glBufferData(GL_ARRAY_BUFFER, vertices.size(), vertices.data(), usage);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, indices.size(), indices.data(), usage);
  // The array remembers the layout and the vertex buffer's name. Refilling keeps that name, so the
  // description is needed only once per context.
  if (!fresh) return;
  for (const Attribute& a : attributes_) {
    const auto* offset = reinterpret_cast<const void*>(std::intptr_t{a.offset});
    glEnableVertexAttribArray(a.place);
    // These reach the shader as floats, a shared byte of 255 as 1. In the other branch whole
    // numbers stay whole, so the shader's input must be an integer type.
    if (a.type == Attribute::Type::Float || a.share) {
      glVertexAttribPointer(a.place, a.numbers, TypeOf(a.type), a.share, vertexBytes_, offset);
    } else {
      glVertexAttribIPointer(a.place, a.numbers, TypeOf(a.type), vertexBytes_, offset);
    }
  }
}

void Mesh::Draw(int first, int count) {
  if (!filled()) return;
  // A negative count means the rest: from 6 on, 36 indices leave 30.
  if (count < 0) count = count_ - first;
  glBindVertexArray(array_.id());
  // The offset is in bytes: index 6 starts at 12 with two-byte indices, at 24 with four-byte ones.
  const auto* offset = reinterpret_cast<const void*>(std::intptr_t{first} * indexBytes_);
  glDrawElements(GL_TRIANGLES, count, indexBytes_ == 2 ? GL_UNSIGNED_SHORT : GL_UNSIGNED_INT,
                 offset);
}

}  // namespace platform::draw2d::gpu
