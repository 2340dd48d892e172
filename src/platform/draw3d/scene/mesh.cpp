/*
 * Joins geometry, materials and an animator into a node of the scene. Each picture the mesh enters
 * itself into the sight, and its wire box too if that is wanted. A sphere that was set takes the
 * place of the geometry's box in all questions about bounds.
 */
#include "platform/draw3d/scene/mesh.h"

#include "platform/draw3d/material/material.h"
#include "platform/draw3d/model/animator.h"
#include "platform/draw3d/shape/primitives.h"
#include "platform/draw3d/view/sight.h"

namespace platform::draw3d {

Mesh::Mesh(Ref<Geometry> geometry, Ref<Material> material)
    : geometry(std::move(geometry)), material(std::move(material)) {}

Mesh::~Mesh() = default;

const Ref<Material>& Mesh::materialOf(std::size_t subMesh) const {
  // `moreMaterials` starts at the second sub-mesh: sub-mesh 2 reads entry 1. A missing or null
  // entry falls back to `material`.
  const bool own = subMesh > 0 && subMesh <= moreMaterials.size() && moreMaterials[subMesh - 1];
  return own ? moreMaterials[subMesh - 1] : material;
}

Bounds Mesh::bounds() const {
  if (sphere_) return {sphere_->center - sphere_->radius, sphere_->center + sphere_->radius};
  return geometry ? geometry->bounds() : Bounds();
}

Bounds Mesh::WorldBounds() const { return bounds().Transformed(SceneTransform()); }

BoundingSphere Mesh::boundingSphere() const {
  if (sphere_) return *sphere_;
  const Bounds box = bounds();
  if (box.empty()) return {};
  // Half the diagonal reaches the corners: a box of 6 by 8 by 0 gives radius 5.
  return {box.center(), glm::length(box.size()) / 2};
}

Ref<Node> Mesh::CloneSelf() const {
  auto copy = base::MakeRef<Mesh>();
  CopyTo(*copy);
  return copy;
}

void Mesh::CopyTo(Mesh& copy) const {
  Node::CopyTo(copy);
  copy.geometry = geometry;
  copy.material = material;
  copy.moreMaterials = moreMaterials;
  // The animator holds a pose of its own, so sharing it would make both meshes move alike.
  copy.animator = animator ? animator->Clone() : nullptr;
  copy.alpha = alpha;
  copy.castsShadows = castsShadows;
  copy.layer = layer;
  copy.style = style;
  copy.showBounds = showBounds;
  copy.sphere_ = sphere_;
}

void Mesh::Remember() {
  if (animator) animator->BeginFrame();
}

void Mesh::ShowSelf(Sight& sight, const Mat4& transform, float blend) {
  sight.Enter(*this, transform, blend);
  if (showBounds) ShowBounds(sight, transform, blend);
}

void Mesh::ShowBounds(Sight& sight, const Mat4& transform, float blend) {
  const Bounds box = bounds();
  if (box.empty()) return;
  // The wire mesh is kept between pictures and built anew only when the box has changed. It is no
  // child of this node, so clones do not take it along.
  if (!wire_ || wired_ != box) {
    wired_ = box;
    wire_ =
        base::MakeRef<Mesh>(base::MakeRef<Geometry>(Wire(box)), base::MakeRef<Material>(0xFFFFFF));
  }
  sight.Enter(*wire_, transform, blend);
}

}  // namespace platform::draw3d
