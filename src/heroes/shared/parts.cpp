#include "heroes/shared/parts.h"

#include <algorithm>

#include "ui/widgets/pictures/sl_scroll_grid_item.h"

namespace heroes {

using platform::draw2d::Texture;

Ref<Node> PictureAt(ui::SLUIMaker& maker, Text name, const Rect& place) {
  const auto picture = MakeRef<ui::SLScrollGridItem>(maker);
  picture->Init({name});
  picture->SetWidth(place.width);
  picture->SetHeight(place.height);
  picture->SetPosition(place.x, place.y);
  return picture;
}

Ref<TextField> LineAt(const Rect& place, double size, const char* font, std::uint32_t colour,
                      HAlign across) {
  const bool bold = font != kDigits;
  const auto line = MakeRef<TextField>(place.width, place.height, "", font, size, colour, bold);
  line->SetWordWrap(false);
  line->SetAlign(across);
  line->SetPosition(place.x, place.y);
  return line;
}

UrlImage::UrlImage(ui::SLUIMaker& maker, const Rect& place) : maker_(&maker), place_(place) {}

UrlImage::~UrlImage() {
  if (maker_ && !url_.empty()) maker_->pictures.BackPic(url_);
}

void UrlImage::Show(const std::string& url) {
  if (url == url_) return;
  const std::string former = std::exchange(url_, url);
  SetTexture(nullptr);
  if (!maker_) return;
  if (!former.empty()) maker_->pictures.BackPic(former);
  if (url.empty()) return;
  const auto show = [this, url](const Ref<Texture>& texture, const std::string&) {
    if (url != url_ || !texture) return;
    SetTexture(texture);
    const double wide = texture->width(), high = texture->height();
    SetScale(std::min(place_.width / wide, place_.height / high));
    SetPosition(place_.x + (place_.width - width()) / 2, place_.y + (place_.height - height()) / 2);
    Snap();
  };
  maker_->pictures.LoadPic(url, {this, show});
}

std::string PropPicUrl(int picID) { return "res/nomalRes/props/" + std::to_string(picID) + ".png"; }

}  // namespace heroes
