#include "control/widgets/cost_bubble.h"

#include <algorithm>

namespace control {

using platform::draw2d::Image, platform::draw2d::TextField;

namespace {

constexpr double kMiddle = 83.0 / 2, kPicture = 40;
constexpr std::uint32_t kInk = 0x141B2D;

}  // namespace

CostBubble::CostBubble(const base::Ref<Texture>& background)
    : background_(base::MakeRef<Image>(background)),
      picture_(base::MakeRef<Image>()),
      figure_(base::MakeRef<TextField>(44, 30, "", "", 24, kInk, true)) {
  touchable = false;
  SetVisible(false);
  background_->SetScale(0.5);
  background_->SetScaleX(-0.5);  // its tail points to the button
  background_->SetPosition(background_->width(), 30);
  Add(background_);
  Add(picture_);
  figure_->SetPosition(background_->width() / 2 - 2, kMiddle - figure_->height() / 2);
  Add(figure_);
}

bool CostBubble::Show(std::string_view kind) {
  SetVisible(!kind.empty());
  if (kind == kind_) return false;
  kind_ = kind;
  return !kind.empty();
}

void CostBubble::SetPicture(const base::Ref<Texture>& picture) {
  if (!picture) return;
  picture_->SetTexture(picture);
  picture_->FitToTexture();
  picture_->SetScale(kPicture / std::max(picture->width(), picture->height()));
  picture_->SetPosition(background_->width() / 2 - picture_->width(),
                        kMiddle - picture_->height() / 2);
}

}  // namespace control
