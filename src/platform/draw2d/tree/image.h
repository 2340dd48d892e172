// image.h
// A node that shows a texture. Without one its size is 0 and it shows nothing.
#pragma once

#include "platform/draw2d/texture/texture.h"
#include "platform/draw2d/tree/tile.h"

namespace platform::draw2d {

class Image : public Tile {
 public:
  explicit Image(Ref<Texture> texture = {});

  const Ref<Texture>& texture() const { return texture_; }
  // Keeps the size that is shown; an image that had none takes the natural size.
  void SetTexture(Ref<Texture> texture);
  // The natural size of the texture; scale factors stay.
  void FitToTexture();

  // Off: pixels keep their edges.
  bool smoothing = true;

  MaskPicture AsMask(const Matrix& toPixels) const override;
  const base::PropertyTable& properties() const override;
  static const base::PropertyTable& Properties();

 protected:
  void Paint(Painter& painter, const Look& look) const override;
  // The next picture of an animation: the image goes on gliding.
  void ShowNext(Ref<Texture> texture);

 private:
  base::Value textureValue() const { return texture_; }
  void SetTextureValue(const base::Value& value) { SetTexture(value.hostAs<Texture>()); }

  Ref<Texture> texture_;
};

}  // namespace platform::draw2d
