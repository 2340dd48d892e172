#include "ui/widgets/pictures/sl_scroll_grid_item.h"

#include <cmath>

#include "base/properties/properties_builder.h"
#include "ui/pictures/sl_scale_grid_config.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"

namespace ui {

using platform::draw2d::Image;

namespace {

constexpr std::uint32_t kMissing = 0x66FF0000;

}  // namespace

void SLScrollGridItem::Init(Arguments arguments) {
  if (!InitBase()) return;
  ResetTexture(arguments[0].textOr(""), arguments[1].hostAs<Texture>());
}

void SLScrollGridItem::ResetTexture(const std::string& className, const Ref<Texture>& given) {
  Ref<Texture> texture = given ? given : maker_.fun.GetTexture(className);
  if (!texture) texture = maker_.fun.GetColorTexture(kMissing);
  const auto grid = maker_.grids.GetScaleGrid(className);

  if (!grid && image_ && !grid_) {
    image_->SetTexture(texture);
    return ResetMask();
  }
  const std::optional<Rect> shown = image_ ? std::optional(Bounds(this)) : std::nullopt;
  if (image_) image_->Dispose();
  grid_ = grid ? base::MakeRef<GridImage>(texture, *grid) : nullptr;
  image_ = grid_ ? Ref<Image>(grid_) : base::MakeRef<Image>(texture);
  Add(image_);
  if (shown) Resize(shown->width, shown->height);
  ResetMask();
}

// ---- Sizes

void SLScrollGridItem::Resize(double width, double height) {
  if (grid_) return grid_->Resize(width, height);
  image_->SetWidth(width);
  image_->SetHeight(height);
}

void SLScrollGridItem::SetWidth(double width) {
  if (!image_ || !std::isfinite(width)) return;
  width_ = {width, true};
  if (grid_) {
    grid_->Resize(width, height_.bySize ? *height_.wanted : grid_->texture()->height());
  } else {
    image_->SetWidth(width);
  }
  ResetMask();
}

void SLScrollGridItem::SetHeight(double height) {
  if (!image_ || !std::isfinite(height)) return;
  height_ = {height, true};
  if (grid_) {
    grid_->Resize(width_.bySize ? *width_.wanted : grid_->texture()->width(), height);
  } else {
    image_->SetHeight(height);
  }
  ResetMask();
}

void SLScrollGridItem::SetScaleX(double scale) {
  if (!image_ || !std::isfinite(scale)) return;
  width_.wanted = image_->texture()->width() * scale;
  grid_ ? StretchByScale() : image_->SetScaleX(scale);
  ResetMask();
}

void SLScrollGridItem::SetScaleY(double scale) {
  if (!image_ || !std::isfinite(scale)) return;
  height_.wanted = image_->texture()->height() * scale;
  grid_ ? StretchByScale() : image_->SetScaleY(scale);
  ResetMask();
}

void SLScrollGridItem::StretchByScale() {
  if (width_.wanted && height_.wanted) grid_->Resize(*width_.wanted, *height_.wanted);
}

void SLScrollGridItem::readjustSize() {
  if (!image_) return;
  if (grid_) {
    grid_->Resize(width_.wanted.value_or(grid_->texture()->width()),
                  height_.wanted.value_or(grid_->texture()->height()));
  } else {
    const bool plate = image_->content().width == 1 && image_->content().height == 1;
    image_->FitToTexture();
    // The size of a plate, which was one pixel, is no scale for the picture after it.
    if (plate && width_.bySize) image_->SetScaleX(1);
    if (plate && height_.bySize) image_->SetScaleY(1);
  }
  ResetMask();
}

void SLScrollGridItem::SetTexture(const Ref<Texture>& texture) {
  if (!texture || !image_ || grid_) return;
  image_->SetTexture(texture);
  ResetMask();
}

void SLScrollGridItem::Dispose() {
  SLUIBase::Dispose();
  image_.reset();
  grid_.reset();
  width_ = height_ = {};
}

const base::PropertyTable& SLScrollGridItem::Properties() {
  static const base::PropertyTable table =
      base::PropertyTable::Of<SLScrollGridItem>("SLScrollGridItem", &SLUIBase::Properties())
          .Number<&SLScrollGridItem::scaleX, &SLScrollGridItem::SetScaleX>("scaleX")
          .Number<&SLScrollGridItem::scaleY, &SLScrollGridItem::SetScaleY>("scaleY")
          .Value<&SLScrollGridItem::textureValue, &SLScrollGridItem::SetTextureValue>("texture")
          .Method<&SLScrollGridItem::ResetTexture>("ResetTexture")
          .Method<&SLScrollGridItem::readjustSize>("readjustSize")
          .Method<&SLScrollGridItem::readjustSize>("readJustSize");
  return table;
}

Ref<SLScrollGridItem> PanelOf(SLUIMaker& maker, std::string_view name, double width,
                              double height) {
  const auto panel = base::MakeRef<SLScrollGridItem>(maker);
  panel->Init({name});
  panel->SetWidth(width);
  panel->SetHeight(height);
  return panel;
}

}  // namespace ui
