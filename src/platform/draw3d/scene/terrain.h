// terrain.h
// A landscape from a picture: the redder, the higher. It stands centred on x and z, with the top
// row of the picture at +z. Its vertices are built only when it has a material.
#pragma once

#include <functional>

#include "platform/draw3d/scene/mesh.h"

namespace platform::draw3d {

class Terrain : public Mesh {
 public:
  // How red the picture is at (u, v), both from 0 to 1; answers 0 to 1.
  using Heights = std::function<float(float u, float v)>;

  Terrain(Heights heights, Vec3 size, int segmentsW, int segmentsH);

  // How often the texture repeats along x and z.
  void ScaleUV(float u, float v);

 protected:
  Ref<Node> CloneSelf() const override;
  void ShowSelf(Sight& sight, const Mat4& transform, float blend) override;

 private:
  Shape Build() const;

  Heights heights_;
  Vec3 size_;
  int segmentsW_, segmentsH_;
  Vec2 uvScale_{1};
};

}  // namespace platform::draw3d
