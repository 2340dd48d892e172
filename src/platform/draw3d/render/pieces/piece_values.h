// piece_values.h
// The numbers of a picture, in one buffer that is sent to the card at once.
#pragma once

#include "platform/draw2d/gpu/uniform_ring.h"
#include "platform/draw3d/render/pieces/draw_list.h"
#include "platform/draw3d/render/shadow_frame.h"

namespace platform::draw3d {

class PieceValues {
 public:
  // Fills in where each piece finds its blocks. Works without a graphics card.
  void Write(const PictureBlock& picture, DrawList& list, const Sight& sight);
  void Send();
  // For the next draw.
  void Bind(const Piece& piece) const;

  int skinnedMeshes() const { return skinnedMeshes_; }

 private:
  void Write(Piece& piece, const Sight& sight, const Light* shadowLight);
  std::uint32_t SkinOf(const Piece& piece, const Sight& sight);

  draw2d::gpu::UniformRing ring_;
  std::uint32_t picture_ = 0;         // where its block stands
  std::vector<std::uint32_t> skins_;  // by place in the sight; parts of a mesh share one
  int skinnedMeshes_ = 0;
};

}  // namespace platform::draw3d
