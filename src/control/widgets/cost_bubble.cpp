#include "control/widgets/cost_bubble.h"

namespace control {

using platform::draw2d::Image;

CostBubble::CostBubble(const base::Ref<Texture>& background)
    : background_(base::MakeRef<Image>(background)), picture_(base::MakeRef<Image>()) {
  touchable = false;
  SetVisible(false);
  background_->SetScale(0.5);
  background_->SetScaleX(-0.5);  // its tail points to the button
  background_->SetPosition(background_->width(), 30);
  Add(background_);
  Add(picture_);
}

bool CostBubble::Show(std::string_view kind) {
  SetVisible(!kind.empty());
  if (kind == kind_) return false;
  kind_ = kind;
  return !kind.empty();
}

void CostBubble::SetPicture(const base::Ref<Texture>& picture) {
  if (!picture) return;
  constexpr double kMiddle = 83.0 / 2;
  picture_->SetTexture(picture);
  picture_->FitToTexture();
  picture_->SetPosition((background_->width() - picture_->width()) / 2,
                        kMiddle - picture_->height() / 2);
}

}  // namespace control
