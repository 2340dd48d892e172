// billboard.h
// A picture in the scene that is always parallel to the screen, whatever its turn. Hundreds of them
// fly at a time; neighbours with equal materials are drawn together.
#pragma once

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
  // Texture coordinates u, v of the corners top left, top right, bottom right, bottom left, as a
  // texture tells its region.
  std::array<float, 8> corners = {0, 0, 1, 0, 1, 1, 0, 1};

 protected:
  Ref<Node> CloneSelf() const override;
  void ShowSelf(Sight& sight, const Mat4& transform, float blend) override;
};

}  // namespace platform::draw3d
