// terrain.h
// A landscape from a picture: the redder, the higher. It stands centred on x and z, with the top
// row of the picture at +z. Its vertices are built only when it has a material.
#pragma once

#include "platform/draw3d/scene/mesh.h"

namespace platform::draw2d {
class Bitmap;
}

namespace platform::draw3d {

class Terrain : public Mesh {
 public:
  // `height` is that of the reddest places.
  Terrain(Ref<draw2d::Bitmap> heights, float width, float height, float depth, int segmentsW,
          int segmentsH);
  ~Terrain() override;

  // How often the texture repeats along x and z.
  void ScaleUV(float u, float v);

 protected:
  Ref<Node> CloneSelf() const override;
  void ShowSelf(Sight& sight, const Mat4& transform, float blend) override;

 private:
  Shape Build() const;

  Ref<draw2d::Bitmap> heights_;
  Vec3 size_;
  int segmentsW_, segmentsH_;
  Vec2 uvScale_{1};
};

}  // namespace platform::draw3d
