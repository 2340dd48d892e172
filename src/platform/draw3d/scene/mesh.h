// mesh.h
// A shape in the scene. It draws nothing until it has a material.
#pragma once

#include <optional>

#include "base/text/name.h"
#include "platform/draw3d/scene/node.h"
#include "platform/draw3d/shape/geometry.h"

namespace platform::draw3d {

class Animator;
class Material;

class Mesh : public Node {
 public:
  explicit Mesh(Ref<Geometry> geometry = {}, Ref<Material> material = {});
  ~Mesh() override;

  Ref<Geometry> geometry;
  Ref<Material> material;  // of the first sub-mesh, and of each other that has none of its own
  std::vector<Ref<Material>> moreMaterials;  // of the second sub-mesh, the third, ...
  const Ref<Material>& materialOf(std::size_t subMesh) const;

  Ref<Animator> animator;  // moves a skinned mesh; none = it stands as it was made
  float alpha = 1;         // multiplies the material's, which others may share
  bool castsShadows = false;

  // Avatars show through what hides them when their material has an x-ray method.
  enum class Layer : std::uint8_t { Plain, Avatar } layer = Layer::Plain;
  base::Name style;         // "particle": drawn last, and models never hide it
  bool showBounds = false;  // as a wire box

  // In the mesh's own space, a skinned one as it was made. What lies outside may be left out of the
  // picture: one whose parts fly about tells how far they get.
  Bounds bounds() const;
  Bounds WorldBounds() const;  // upright in the scene
  BoundingSphere boundingSphere() const;
  void SetBoundingSphere(const BoundingSphere& sphere) { sphere_ = sphere; }

 protected:
  Ref<Node> CloneSelf() const override;
  void Remember() override;
  void ShowSelf(Sight& sight, const Mat4& transform, float blend) override;
  void CopyTo(Mesh& copy) const;

 private:
  void ShowBounds(Sight& sight, const Mat4& transform, float blend);

  std::optional<BoundingSphere> sphere_;
  Ref<Mesh> wire_;  // the box that `showBounds` draws, once it is needed
  Bounds wired_;
};

}  // namespace platform::draw3d
