/*
 * Turns what a view sees into pieces and deals them out to layers. Build takes meshes, billboards
 * and particles in turn; each kind has its own Enter, which drops what can't show and hands a
 * piece to the common one, where it gets its number and layer. Pieces point into the Sight, which
 * must therefore outlive them unchanged.
 */
#include "platform/draw3d/render/pieces/draw_list.h"

#include <algorithm>
#include <tuple>

#include "platform/draw3d/particles/particle_mesh.h"
#include "platform/draw3d/scene/billboard.h"
#include "platform/draw3d/scene/light.h"
#include "platform/draw3d/scene/mesh.h"

namespace platform::draw3d {
namespace {

// Figures first, as they hide scenery that is then not painted; equal materials together.
void SortByMaterial(std::vector<Piece>& pieces) {
  // False sorts before true, hence the negation for skinned pieces. The order in the scene settles
  // ties, as std::sort doesn't keep equal pieces in place and they could otherwise swap between
  // pictures.
  std::sort(pieces.begin(), pieces.end(), [](const Piece& a, const Piece& b) {
    const auto place = [](const Piece& piece) {
      return std::tuple(!piece.skinned(), piece.finish, piece.material->number(), piece.order);
    };
    return place(a) < place(b);
  });
}

void SortFarToNear(std::vector<Piece>& pieces) {
  std::sort(pieces.begin(), pieces.end(), [](const Piece& a, const Piece& b) {
    return std::tuple(-a.depth, a.order) < std::tuple(-b.depth, b.order);
  });
}

// Nothing but a direct light that casts shadows counts; for others the material goes without.
const Light* ShadowLightOf(const Material& material) {
  const Light* light = material.shadow.light.get();
  return light && light->castsShadows && light->kind == Light::Kind::Direct ? light : nullptr;
}

bool IsEffect(const Mesh& mesh) {
  static const base::Name particle = "particle";
  return mesh.style == particle;
}
// Billboards are never topmost.
bool IsTopmost(const Piece& piece) {
  return piece.particles ? piece.particles->mesh->isShowAll
                         : piece.mesh && IsEffect(*piece.mesh->mesh);
}

}  // namespace

bool Piece::skinned() const {
  return mesh && mesh->mesh->animator && mesh->mesh->geometry->skinned();
}
const Outline* Piece::outline() const {
  return static_cast<const Outline*>(material->method(Method::Kind::Outline));
}
const XRay* Piece::xRay() const {
  return static_cast<const XRay*>(material->method(Method::Kind::XRay));
}

void DrawList::Build(const Sight& sight) {
  for (auto* pieces : {&opaque, &avatars, &blended, &topmost, &casters}) pieces->clear();
  shadowLight = nullptr;
  order_ = figure_ = 0;
  for (const auto& seen : sight.meshes) Enter(seen);
  for (const auto& seen : sight.billboards) Enter(seen);
  for (const auto& seen : sight.particles) Enter(seen);
  if (casters.empty()) shadowLight = nullptr;  // nothing is looked up where nothing lies
  // The finish depends on the shadow light, which is settled only once everything has entered, and
  // the sorting by material reads the finish. Hence this order of steps.
  for (auto* pieces : {&opaque, &avatars, &blended, &topmost}) {
    for (Piece& piece : *pieces) piece.finish = FinishOf(*piece.material, shadowLight);
  }
  SortByMaterial(opaque);
  SortByMaterial(avatars);
  SortFarToNear(blended);
  SortFarToNear(topmost);
}

// Neighbouring parts of one material are drawn together.
void DrawList::Enter(const Sight::SeenMesh& seen) {
  const Mesh& mesh = *seen.mesh;
  const std::vector<SubMesh>& parts = mesh.geometry->shape().subMeshes;
  // Runs from 1 to 127 and then starts at 1 again, so 0 is left to pieces that are not meshes.
  figure_ = figure_ % kFigureBits + 1;
  for (std::size_t i = 0; i < parts.size();) {
    const Material* material = mesh.materialOf(i).get();
    SubMesh part = parts[i];
    // The indices have to adjoin as well: 30 from 0 and 12 from 30 become 42 from 0, while a gap
    // starts a new piece. The step in the condition moves the outer loop on even when nothing
    // joins.
    while (++i < parts.size() && mesh.materialOf(i).get() == material &&
           parts[i].first == part.first + part.count) {
      part.count += parts[i].count;
    }
    if (!material || !CanShow(*material, mesh.alpha)) continue;
    const Piece piece{.mesh = &seen,
                      .material = material,
                      .first = part.first,
                      .count = part.count,
                      .alpha = mesh.alpha,
                      .depth = seen.depth,
                      .figure = figure_};
    // Asked before `inPicture`, since a mesh out of view can still throw its shadow into it.
    if (mesh.castsShadows && !IsEffect(mesh)) casters.push_back(piece);
    if (seen.inPicture) Enter(piece);
  }
}

void DrawList::Enter(const Sight::SeenBillboard& seen) {
  const Billboard& billboard = *seen.billboard;
  const Material* material = billboard.material.get();
  if (!CanShow(*material, billboard.alpha)) return;
  Enter({.billboard = &seen, .material = material, .alpha = billboard.alpha, .depth = seen.depth});
}

void DrawList::Enter(const Sight::SeenParticles& seen) {
  const ParticleMesh& mesh = *seen.mesh;
  if (!CanShow(*mesh.material, mesh.alpha)) return;
  Enter({.particles = &seen,
         .material = mesh.material.get(),
         .alpha = mesh.alpha,
         .depth = seen.depth});
}

void DrawList::Enter(Piece piece) {
  piece.order = ++order_;
  const Material& material = *piece.material;
  // The first suitable light in scene order wins, and only pieces in the picture are asked.
  if (!shadowLight) shadowLight = ShadowLightOf(material);
  const Mesh* mesh = piece.mesh ? piece.mesh->mesh : nullptr;
  // The order of the tests matters: an effect stays topmost even if blended, and a blended avatar
  // goes with the blended pieces.
  if (IsTopmost(piece)) {
    topmost.push_back(piece);
  } else if (IsBlended(material, piece.alpha)) {
    blended.push_back(piece);
  } else if (piece.xRay() || (mesh && mesh->layer == Mesh::Layer::Avatar)) {
    avatars.push_back(piece);
  } else {
    opaque.push_back(piece);
  }
}

}  // namespace platform::draw3d
