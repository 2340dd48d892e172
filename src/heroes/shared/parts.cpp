/*
 * Builds pictures and lines of text for a given rectangle, shrinking what is too large for it, and
 * turns item data into the names of pictures.
 */
#include "heroes/shared/parts.h"

#include <algorithm>

#include "platform/draw2d/text/measure.h"
#include "protocol/goods.h"
#include "ui/widgets/pictures/sl_scroll_grid_item.h"

namespace heroes {

using platform::draw2d::Texture;

Ref<Node> PictureAt(ui::SLUIMaker& maker, Text name, const Rect& place) {
  const auto picture = ui::PanelOf(maker, name, place.width, place.height);
  picture->SetPosition(place.x, place.y);
  return picture;
}

Ref<TextField> LineAt(const Rect& place, double size, const char* font, std::uint32_t colour,
                      HAlign across) {
  // Addresses are compared here, not letters, so pass the constant kDigits itself to get the
  // digits without bold.
  const bool bold = font != kDigits;
  const auto line = MakeRef<TextField>(place.width, place.height, "", font, size, colour, bold);
  line->SetWordWrap(false);
  line->SetAlign(across);
  line->SetPosition(place.x, place.y);
  return line;
}

void Write(TextField& line, const std::string& text, double size) {
  // Measured from the wanted size each time, not from the current one, so a line that shrank for a
  // long text grows back for a short one.
  platform::draw2d::TextFormat format = line.defaultFormat();
  format.size = size;
  line.SetFontSize(platform::draw2d::FittingSize(text, format, line.width()));
  line.SetText(text);
}

UrlImage::UrlImage(ui::SLUIMaker& maker, const Rect& place) : picture_(maker), place_(place) {}

void UrlImage::Show(const std::string& url) {
  if (url == url_) return;
  url_ = url;
  // The old picture goes at once, so a reused cell doesn't show the former item while the new one
  // loads.
  SetTexture(nullptr);
  if (url.empty()) return picture_.Drop();
  const auto show = [this](const Ref<Texture>& texture, const std::string&) {
    if (!texture) return;
    SetTexture(texture);
    const double wide = texture->width(), high = texture->height();
    // The smaller ratio keeps the whole picture inside: 200 by 200 in a place of 100 by 50 is
    // scaled by 0.25 to 50 by 50, then moved 25 to the right.
    SetScale(std::min(place_.width / wide, place_.height / high));
    SetPosition(place_.x + (place_.width - width()) / 2, place_.y + (place_.height - height()) / 2);
    Snap();
  };
  picture_.Load(this, url, show);
}

std::string PropPicUrl(int picID) { return "res/nomalRes/props/" + std::to_string(picID) + ".png"; }

std::string CurrencyOf(const Value& item) {
  return std::string(protocol::GoodsOf(protocol::MoneyOf(item["buyMoney"].toInt()))->picture);
}

}  // namespace heroes
