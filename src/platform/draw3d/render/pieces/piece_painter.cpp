/*
 * Turns the lists of a picture into draw calls. Each piece goes the same way: a State is applied,
 * a program is made current, pictures are bound where it reads them, and Draw binds the numbers
 * and makes the call. The order of the lists matters, as later pieces rely on the depth and
 * stencil that earlier ones left. PieceValues must have written and sent the same list before,
 * since Draw uses the places it left in the pieces.
 */
#include "platform/draw3d/render/pieces/piece_painter.h"

#include "platform/draw2d/gpu/sampling.h"
#include "platform/draw2d/texture/texture.h"
#include "platform/draw3d/particles/particle_mesh.h"
#include "platform/draw3d/render/shape/card_shape.h"
#include "platform/draw3d/scene/mesh.h"

namespace platform::draw3d {
namespace {

using draw2d::gpu::Sampling;
using draw2d::gpu::State;

constexpr std::uint8_t kXRayBit = 128;  // of the stencil; the bits below tell figures apart

// Triangles that other cores may begin with: fewer keep them waiting for one another.
constexpr int kWorthBeginning = 60'000;

State::Blend BlendOf(const Piece& piece) {
  if (!IsBlended(*piece.material, piece.alpha)) return State::Blend::None;
  switch (piece.material->blendMode) {
    case BlendMode::Add:
      return State::Blend::Add;
    case BlendMode::Multiply:
      return State::Blend::Multiply;
    case BlendMode::Screen:
      return State::Blend::Screen;
    default:
      return State::Blend::Alpha;
  }
}

// What all ways to draw a piece have in common.
State StateOf(const Piece& piece) {
  // A negative determinant means that the transform mirrors the mesh and turns the winding of its
  // triangles round; unless the front is turned too, culling would take the near side away.
  // Without a mesh nothing is culled.
  const bool mirrored = piece.mesh && glm::determinant(glm::mat3(piece.mesh->transform)) < 0;
  return {.cull = piece.material->bothSides || !piece.mesh ? State::Cull::None : State::Cull::Back,
          .clockwise = !mirrored};
}

Sampling SamplingOf(const Piece& piece) {
  const Material& material = *piece.material;
  const bool mipmaps = material.mipmap || (material.smooth && piece.mesh);
  return {.smooth = material.smooth, .mipmaps = mipmaps, .repeat = material.repeat};
}

bool HidesInnerLines(const Piece& piece) { return piece.outline() && !piece.outline()->showInner; }

}  // namespace

// White changes nothing where it is multiplied in. The other is red 128, green 128 and blue 255,
// which the shader reads as about (0, 0, 1), so the normal stays as it is.
PiecePainter::PiecePainter(Programs& programs, const PieceValues& values, BillboardRows& billboards,
                           ParticleRows& particles)
    : programs_(programs),
      values_(values),
      billboards_(billboards),
      particles_(particles),
      white_(draw2d::Texture::OfColour(0xFFFFFFFF)),
      even_(draw2d::Texture::OfColour(0xFF8080FF)) {}

void PiecePainter::Clear() {
  posed_.Clear();
  // begun_ goes back together with triangles, or their difference in Draw would start below 0 and
  // hold up the first early start.
  drawCalls = triangles = begun_ = 0;
}

void PiecePainter::DrawShadows(const DrawList& list) {
  for (const Piece& piece : list.casters) {
    State state = StateOf(piece);
    state.colour = false;
    state.depth = State::Depth::Write;
    state.Apply();
    programs_.shape(Programs::Shape::Shadow, skins(piece)).Use();
    // The shadow program discards by the picture's alpha, so holes in it let the light through.
    BindPicture(piece);
    Draw(piece);
  }
}

void PiecePainter::DrawScene(const DrawList& list) {
  for (const Piece& piece : list.opaque) DrawSurface(piece, State::Depth::Write);
  // Now, while the depth holds the opaque pieces alone, so that figures count as hidden by these
  // and not by one another.
  DrawXRays(list);
  for (const Piece& piece : list.avatars) DrawSurface(piece, State::Depth::Write);
  // After the surfaces of both lists: an outline that hides inner lines must find the whole figure
  // marked in the stencil.
  for (const Piece& piece : list.opaque) DrawOutline(piece, State::Depth::Write);
  for (const Piece& piece : list.avatars) DrawOutline(piece, State::Depth::Write);
  // Each is finished before the next, as what blends depends on what is there already.
  for (const Piece& piece : list.blended) {
    if (piece.skinned()) DrawDepth(piece);
    DrawSurface(piece, State::Depth::Read);
    DrawOutline(piece, State::Depth::Read);
  }
  for (const Piece& piece : list.topmost) DrawSurface(piece, State::Depth::Off);
}

void PiecePainter::DrawSurface(const Piece& piece, State::Depth depth) {
  State state = StateOf(piece);
  state.blend = BlendOf(piece);
  state.depth = depth;
  if (HidesInnerLines(piece))
    state.stencil = {.value = piece.figure, .mask = kFigureBits, .write = true};
  state.Apply();
  if (piece.particles) {
    programs_.particles(piece.particles->mesh->layer->scrolls()).Use();
  } else {
    programs_.surface(piece.finish, skins(piece)).Use();
  }
  BindPictures(piece);
  Draw(piece);
}

// A figure that fades does so as a whole: its far side does not show through its near one.
void PiecePainter::DrawDepth(const Piece& piece) {
  State state = StateOf(piece);
  state.colour = false;
  state.depth = State::Depth::Write;
  state.Apply();
  programs_.surface(Finish::Plain, skins(piece)).Use();
  BindPicture(piece);
  Draw(piece);
}

void PiecePainter::DrawOutline(const Piece& piece, State::Depth depth) {
  if (!piece.outline()) return;
  State state = StateOf(piece);
  state.blend = BlendOf(piece);
  state.depth = depth;
  // The corners are pushed outward; with just the far side of that larger hull drawn, the surface
  // before it covers all but the rim.
  state.cull = State::Cull::Front;
  if (HidesInnerLines(piece))
    state.stencil = {.value = piece.figure, .mask = kFigureBits, .avoid = true};
  state.Apply();
  programs_.shape(Programs::Shape::Outline, skins(piece)).Use();
  Draw(piece);
}

// One even shape of all pieces, with an edge round it.
void PiecePainter::DrawXRays(const DrawList& list) {
  // The bodies of all figures come first: the bit they leave in the stencil keeps the edges out,
  // so that these show just round the joined shape.
  for (const auto shape : {Programs::Shape::XRay, Programs::Shape::XRayEdge}) {
    for (const Piece& piece : list.avatars) DrawXRay(piece, shape);
    for (const Piece& piece : list.blended) DrawXRay(piece, shape);
  }
}

// Each pixel once, or limbs before one another would be denser.
void PiecePainter::DrawXRay(const Piece& piece, Programs::Shape shape) {
  if (!piece.xRay() || (shape == Programs::Shape::XRayEdge && !piece.outline())) return;
  State state = StateOf(piece);
  state.blend = State::Blend::Alpha;
  state.depth = State::Depth::Hidden;
  state.stencil = {.value = kXRayBit, .mask = kXRayBit, .avoid = true, .write = true};
  state.Apply();
  programs_.shape(shape, skins(piece)).Use();
  Draw(piece);
}

void PiecePainter::BindPicture(const Piece& piece) {
  const Ref<draw2d::Texture>& texture = piece.material->texture;
  if (texture) {
    texture->Bind(Programs::kPicture, SamplingOf(piece));
  } else {
    white_->Bind(Programs::kPicture, {.smooth = false});
  }
}

void PiecePainter::BindPictures(const Piece& piece) {
  BindPicture(piece);
  if (piece.finish < Finish::Full) return;
  const Material& material = *piece.material;
  const Sampling sampling = SamplingOf(piece);
  // The Full program reads each of these units, so one without a map, or whose Bind returns false,
  // gets a plain picture.
  if (!material.normalMap || !material.normalMap->Bind(Programs::kBumps, sampling)) {
    even_->Bind(Programs::kBumps, {});
  }
  const auto bind = [&](const Ref<draw2d::Texture>& texture, int unit, const Sampling& how) {
    if (!texture || !texture->Bind(unit, how)) white_->Bind(unit, how);
  };
  const Mirrors mirrors = MirrorsOf(material);
  for (int i = 0; i < static_cast<int>(mirrors.size()); ++i) {
    bind(mirrors[i] ? mirrors[i]->surroundings : white_, Programs::kSurroundings + i, {});
    bind(mirrors[i] ? mirrors[i]->mask : white_, Programs::kMasks + i, sampling);
  }
}

void PiecePainter::Draw(const Piece& piece) {
  values_.Bind(piece);
  if (piece.billboard) {
    billboards_.Draw(piece);
  } else if (piece.particles) {
    particles_.Draw(piece);
  } else if (isPosed(piece)) {
    posed_.Draw(piece);
  } else {
    CardShape::Of(*piece.mesh->mesh->geometry).Draw(piece.first, piece.count);
  }
  ++drawCalls;
  triangles += static_cast<int>(piece.count / 3);
  // With draws that bring the total to 45,000, 70,000 and 120,000, the second starts the work and
  // begun_ becomes 70,000; the third is 50,000 further and waits.
  if (poses && triangles - begun_ >= kWorthBeginning) {
    begun_ = triangles;
    draw2d::gpu::BeginWithWhatIsThere();
  }
}

}  // namespace platform::draw3d
