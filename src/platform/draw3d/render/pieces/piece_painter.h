// piece_painter.h
// Draws the pieces of a picture, each in the ways that its material asks for.
#pragma once

#include "platform/draw2d/gpu/state.h"
#include "platform/draw3d/render/pieces/billboard_rows.h"
#include "platform/draw3d/render/pieces/particle_rows.h"
#include "platform/draw3d/render/pieces/piece_values.h"
#include "platform/draw3d/render/programs/programs.h"
#include "platform/draw3d/render/shape/posed_shapes.h"

namespace platform::draw3d {

class PiecePainter {
 public:
  PiecePainter(Programs& programs, const PieceValues& values, BillboardRows& billboards,
               ParticleRows& particles);

  // Into the shadow map.
  void DrawShadows(const DrawList& list);
  // Everything else, in order.
  void DrawScene(const DrawList& list);

  // Whether the processor draws: the skin of figures is moved here and not by the card.
  bool poses = false;
  // A new picture begins.
  void Clear();

  int drawCalls = 0;
  int triangles = 0;

 private:
  using State = draw2d::gpu::State;
  void DrawSurface(const Piece& piece, State::Depth depth);
  void DrawDepth(const Piece& piece);
  void DrawOutline(const Piece& piece, State::Depth depth);
  void DrawXRays(const DrawList& list);
  void DrawXRay(const Piece& piece, Programs::Shape shape);
  void BindPicture(const Piece& piece);
  void BindPictures(const Piece& piece);
  void Draw(const Piece& piece);
  bool isPosed(const Piece& piece) const { return poses && piece.skinned(); }
  // Whether its program moves its skin.
  bool skins(const Piece& piece) const { return !poses && piece.skinned(); }

  Programs& programs_;
  const PieceValues& values_;
  BillboardRows& billboards_;
  ParticleRows& particles_;
  PosedShapes posed_;
  int begun_ = 0;  // with so many triangles of the picture
  Ref<draw2d::Texture> white_;
  Ref<draw2d::Texture> even_;  // as a normal map
};

}  // namespace platform::draw3d
