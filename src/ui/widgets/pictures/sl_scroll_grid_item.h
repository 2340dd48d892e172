// sl_scroll_grid_item.h
// The standard picture: icons, panels, backs and faces. One with a registered grid is stretched in
// nine parts, and all its sizes are that of the stretched picture; any other is a plain image.
//
//   auto back = PanelOf(maker, "back_black_all", 400, 60);
#pragma once

#include "ui/widgets/base/sl_ui_base.h"
#include "ui/widgets/pictures/grid_image.h"

namespace ui {

class SLScrollGridItem : public SLUIBase {
 public:
  using SLUIBase::SLUIBase;

  // A name and a texture, either of which may be missing.
  void Init(Arguments arguments) override;
  // Another picture, in the size that is shown. Without a texture it is that of the name; when
  // there is none either, a red patch.
  void ResetTexture(const std::string& className, const Ref<Texture>& texture = {});

  void SetWidth(double width) override;
  void SetHeight(double height) override;
  double scaleX() const { return grid_ ? Widget::scaleX() : image_ ? image_->scaleX() : 1; }
  double scaleY() const { return grid_ ? Widget::scaleY() : image_ ? image_->scaleY() : 1; }
  // In nine parts, one axis alone changes nothing while the other one has no size.
  void SetScaleX(double scale);
  void SetScaleY(double scale);

  // Of a plain image, which keeps its size; none in nine parts, where writing does nothing.
  Ref<Texture> texture() const { return image_ && !grid_ ? image_->texture() : nullptr; }
  void SetTexture(const Ref<Texture>& texture);
  // The natural size of a texture that has changed.
  void readjustSize();

  void Dispose() override;

  static const base::PropertyTable& Properties();
  const base::PropertyTable& properties() const override { return Properties(); }

 private:
  // The size along one axis, as it was asked for.
  struct Length {
    std::optional<double> wanted;
    bool bySize = false;  // not by a scale
  };
  void Resize(double width, double height);
  void StretchByScale();
  Value textureValue() const { return texture(); }
  void SetTextureValue(const Value& value) { SetTexture(value.hostAs<Texture>()); }

  Ref<platform::draw2d::Image> image_;
  Ref<GridImage> grid_;  // the same image, when it is stretched in nine parts
  Length width_, height_;
};

// In this size from the start.
Ref<SLScrollGridItem> PanelOf(SLUIMaker& maker, std::string_view name, double width, double height);

}  // namespace ui
