#include "ui/widgets/ring/sl_scroll_card_item.h"

#include "ui/pictures/sl_ui_maker_base_fun.h"

namespace ui {

using platform::draw2d::AnimationClock;
using platform::draw2d::Image;
using platform::draw2d::Transition;
using platform::draw2d::Tween;

SLScrollCardItem::SLScrollCardItem(SLUIMaker& maker, double width, double height,
                                   std::uint32_t colour)
    : defCardImage_(base::MakeRef<Image>(maker.fun.GetColorTexture(colour))),
      cardImage_(base::MakeRef<Image>()) {
  defCardImage_->SetWidth(width);
  defCardImage_->SetHeight(height);
  Add(defCardImage_);
  Add(cardImage_);
}

void SLScrollCardItem::SetNowShowCardData(const Ref<SLScrollDataItem>& card) {
  if (card == card_) return;
  if (card_) {
    card_->loadCallback = {};
    card_->SetNowShowState(false);
  }
  card_ = card;
  name = card ? card->name : "";
  if (!card_) return;
  ShowTexture();
  fade_.Cancel();
  cardImage_->SetAlpha(1);
  card_->loadCallback = {this, &SLScrollCardItem::ShowTexture};
  card_->SetNowShowState(true);
}

// ---- The picture

void SLScrollCardItem::ShowTexture() {
  const SLScrollDataItem::TextureData& data = card_->textureData();
  const Ref<Texture> texture = card_->texture();
  const bool comes = texture && !cardImage_->texture();
  cardImage_->SetTexture(texture);
  cardImage_->FitToTexture();
  cardImage_->SetScale(1);
  cardImage_->SetPosition(data.x, data.y);
  if (data.width > 0) cardImage_->SetWidth(data.width);
  if (data.height > 0) cardImage_->SetHeight(data.height);
  ResetChildOriVect(cardImage_);
  if (bent_) SetChildrenTransform();
  if (comes) FadeIn();
}

void SLScrollCardItem::FadeIn() {
  fade_.Cancel();
  cardImage_->SetAlpha(0);
  const auto fade = base::MakeRef<Tween>(cardImage_, TWEENTIME, Transition::In);
  fade->Lead("alpha", 1);
  fade_ = fade->Start(AnimationClock::OfApplication());
}

void SLScrollCardItem::Bend(std::span<const CardCorner> corners) {
  bent_ = !corners.empty();
  if (!bent_) return ResetPosition();
  for (const auto& [vertex, x, y] : corners) SetPosition(vertex, x, y);
  SetChildrenTransform();
}

// ---- What lies on the card

void SLScrollCardItem::AddDisplay(const Ref<Node>& node, double x, double y, int childIndex,
                                  bool warp) {
  if (!node) return;
  node->SetPosition(x, y);
  if (!warp) SetNoTransformDisplay(node);
  AddAt(node, childIndex == 0 ? count() : std::max(0, indexOf(cardImage_.get()) + childIndex));
}

void SLScrollCardItem::Dispose() {
  fade_.Cancel();
  SetNowShowCardData(nullptr);
  SLTransformSprite::Dispose();
}

}  // namespace ui
