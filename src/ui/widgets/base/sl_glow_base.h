// sl_glow_base.h
// A widget around which a frame may shine, while it is pressed. Its size is that without the frame
// and without its own scale.
#pragma once

#include "ui/widgets/pictures/sl_scroll_grid_item.h"

namespace ui {

class SLGlowBase : public SLUIBase {
 public:
  static constexpr int DEFSHADOWSIZE = 27;  // how far the frame reaches beyond what it surrounds
  static constexpr const char* DEFSHADOW = "CPublic_btn_shadow";

  using SLUIBase::SLUIBase;

  // What the frame surrounds. A size of 0 or less leaves that side as it is.
  void SetShadowSize(int width = -1, int height = -1);
  void SetShadowPos(int x, int y);
  void SetShadowShow(bool show);

  double width() const override { return BoundsWithoutShadow().width; }
  double height() const override { return BoundsWithoutShadow().height; }
  void SetWidth(double width) override { ScaleToWidth(width); }
  void SetHeight(double height) override { ScaleToHeight(height); }

  void Dispose() override;

 protected:
  // Once a life. No frame when `className` is empty or nothing has this name.
  void InitShadow(const std::string& className = DEFSHADOW, int size = DEFSHADOWSIZE);

 private:
  Rect BoundsWithoutShadow() const;

  Ref<SLScrollGridItem> shadow_;  // a child only while it shows
  int shadowSize_ = DEFSHADOWSIZE;
};

}  // namespace ui
