/*
 * Shows a texture stretched over the box of its tile, and offers the same picture as a mask.
 * SetTexture is the outer way in and stops any glide; ShowNext only exchanges the picture.
 */
#include "platform/draw2d/tree/image.h"

#include "base/properties/properties_builder.h"

namespace platform::draw2d {

Image::Image(Ref<Texture> texture) : Tile(0, 0) { SetTexture(std::move(texture)); }

void Image::SetTexture(Ref<Texture> texture) {
  if (texture == texture_) return;
  ShowNext(std::move(texture));
  Snap();
}

void Image::ShowNext(Ref<Texture> texture) {
  const bool first = !texture_;
  texture_ = std::move(texture);
  // Later textures keep the box. Once the texture is taken away the box is 0, and the next one
  // counts as the first again.
  if (first || !texture_) FitToTexture();
}

void Image::FitToTexture() {
  SetBox(texture_ ? texture_->width() : 0, texture_ ? texture_->height() : 0);
}

void Image::Paint(Painter& painter, const Look& look) const {
  if (!texture_) return;
  if (const auto corners = MovedCorners(look)) {
    painter.Draw(look, *texture_, *corners, kWhite, smoothing);
  } else {
    painter.Draw(look, *texture_, box(), kWhite, smoothing);
  }
}

Node::MaskPicture Image::AsMask(const Matrix& /*toPixels*/) const {
  if (!texture_ || !texture_->hasData()) return {};
  const Rect part = texture_->area();
  // Scales from texture to box: with a texture 100 wide in a box 200 wide, a part that starts at
  // 10 lands 20 from the left edge of the box.
  const double x = box().width / texture_->width(), y = box().height / texture_->height();
  return {texture_->store(),
          texture_->pixels(),
          {box().x + part.x * x, box().y + part.y * y, part.width * x, part.height * y}};
}

const base::PropertyTable& Image::Properties() {
  static const base::PropertyTable table =
      base::PropertyTable::Of<Image>("image", &Node::Properties())
          .Value<&Image::textureValue, &Image::SetTextureValue>("texture")
          .Bool<&Image::smoothing>("smoothing");
  return table;
}

const base::PropertyTable& Image::properties() const { return Properties(); }

}  // namespace platform::draw2d
