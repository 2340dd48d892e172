// uniform_ring.h
// Numbers for the uniform blocks of shaders. A picture adds all that it needs, sends it to the card
// at once and then binds it call by call.
//
//   ring.Clear();
//   const auto place = ring.Add(block);
//   ring.Send();
//   ring.Bind<Block>(place);   // Block::kBinding, as in Program::Block
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

#include "platform/draw2d/gpu/context.h"

namespace platform::draw2d::gpu {

class UniformRing {
 public:
  void Clear() { bytes_.clear(); }
  // Answers where it stands.
  std::uint32_t Add(std::span<const std::byte> block);
  template <class Block>
  std::uint32_t Add(const Block& block) {
    return Add(std::as_bytes(std::span(&block, 1)));
  }
  void Send();

  // What was added may be shorter than the block; the shader must not read beyond it.
  void Bind(int binding, std::uint32_t place, std::size_t bytes) const;
  template <class Block>
  void Bind(std::uint32_t place) const {
    Bind(Block::kBinding, place, sizeof(Block));
  }

 private:
  std::vector<std::byte> bytes_;
  Object buffer_{Object::Kind::Buffer};
};

}  // namespace platform::draw2d::gpu
