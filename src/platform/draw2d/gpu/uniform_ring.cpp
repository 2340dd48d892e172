#include "platform/draw2d/gpu/uniform_ring.h"

#include <GLES3/gl3.h>

namespace platform::draw2d::gpu {
namespace {

constexpr std::size_t kAlignment = 256;      // the most that a card may ask for
constexpr std::size_t kLongest = 16 * 1024;  // the longest block that every card takes

}  // namespace

std::uint32_t UniformRing::Add(std::span<const std::byte> block) {
  const std::size_t place = bytes_.size();
  bytes_.insert(bytes_.end(), block.begin(), block.end());
  bytes_.resize((bytes_.size() + kAlignment - 1) / kAlignment * kAlignment);
  return static_cast<std::uint32_t>(place);
}

void UniformRing::Send() {
  buffer_.Make();
  glBindBuffer(GL_UNIFORM_BUFFER, buffer_.id());
  // New memory each time: the card may still read the last picture's. The end leaves room for a
  // block that was added short.
  glBufferData(GL_UNIFORM_BUFFER, static_cast<GLsizeiptr>(bytes_.size() + kLongest), nullptr,
               GL_STREAM_DRAW);
  glBufferSubData(GL_UNIFORM_BUFFER, 0, static_cast<GLsizeiptr>(bytes_.size()), bytes_.data());
}

void UniformRing::Bind(int binding, std::uint32_t place, std::size_t bytes) const {
  glBindBufferRange(GL_UNIFORM_BUFFER, binding, buffer_.id(), place,
                    static_cast<GLsizeiptr>(bytes));
}

}  // namespace platform::draw2d::gpu
