/*
 * Manages a frame that is made once a life and becomes a child only while it shows. Without a
 * frame the setters do nothing, so callers need not ask whether there is one.
 */
#include "ui/widgets/base/sl_glow_base.h"

#include "ui/pictures/sl_ui_maker_base_fun.h"

namespace ui {

void SLGlowBase::InitShadow(const std::string& className, int size) {
  if (shadow_) return;
  const auto texture = className.empty() ? nullptr : maker_.fun.GetTexture(className);
  if (!texture) return;
  shadowSize_ = size;
  shadow_ = base::MakeRef<SLScrollGridItem>(maker_);
  shadow_->Init({className, texture});
  shadow_->touchable = false;
}

void SLGlowBase::SetShadowSize(int width, int height) {
  if (!shadow_) return;
  // The margin counts on both sides: 100 wide with a margin of 27 makes 154, and SetShadowPos
  // moves the frame back by 27.
  if (width > 0) shadow_->SetWidth(width + 2 * shadowSize_);
  if (height > 0) shadow_->SetHeight(height + 2 * shadowSize_);
}

void SLGlowBase::SetShadowPos(int x, int y) {
  if (shadow_) shadow_->SetPosition(x - shadowSize_, y - shadowSize_);
}

void SLGlowBase::SetShadowShow(bool show) {
  if (!shadow_) return;
  if (show) {
    // At index 0 it lies behind the other children.
    AddAt(shadow_, 0);
  } else {
    Remove(shadow_);
  }
}

Rect SLGlowBase::BoundsWithoutShadow() const {
  Rect all;
  for (const Ref<Node>& child : children()) {
    if (child != shadow_) all = all.Union(child->Bounds(this));
  }
  return all;
}

void SLGlowBase::Dispose() {
  if (shadow_) shadow_->Dispose();
  shadow_.reset();
  SLUIBase::Dispose();
}

}  // namespace ui
