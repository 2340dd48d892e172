// billboard.h
// A picture in the scene that is always parallel to the screen, whatever its turn. Hundreds of them
// fly at a time; neighbours with equal materials are drawn together.
#pragma once

#include "platform/draw2d/geometry.h"
#include "platform/draw3d/scene/node.h"

namespace platform::draw3d {

class Material;

class Billboard : public Node {
 public:
  Billboard(Ref<Material> material, float width, float height);
  ~Billboard() override;

  Ref<Material> material;
  float width, height;  // before the node's scale
  float alpha = 1;      // multiplies the material's
  // Where the corners lie in the texture, 0 to 1. For a picture of a sheet: `picture->Region()`.
  std::array<draw2d::Point, 4> corners = {{{0, 0}, {1, 0}, {1, 1}, {0, 1}}};

 protected:
  Ref<Node> CloneSelf() const override;
  void ShowSelf(Sight& sight, const Mat4& transform, float blend) override;
};

}  // namespace platform::draw3d
