// sl_scroll_card_item.h
// Shows one card of a ring: a plate of one colour, the card's picture, which fades in when it
// comes, and what else lies on the card.
#pragma once

#include <span>

#include "platform/draw2d/motion/tween.h"
#include "platform/draw2d/tree/image.h"
#include "ui/widgets/ring/card_path.h"
#include "ui/widgets/ring/sl_scroll_data_item.h"
#include "ui/widgets/ring/sl_transform_sprite.h"

namespace ui {

class SLScrollCardItem : public SLTransformSprite {
 public:
  static constexpr double TWEENTIME = 0.5;  // seconds

  SLScrollCardItem(SLUIMaker& maker, double width, double height, std::uint32_t colour);

  const Ref<SLScrollDataItem>& nowShowCardData() const { return card_; }
  // None: it is free for another card.
  void SetNowShowCardData(const Ref<SLScrollDataItem>& card);
  // The card's picture is another one now.
  void ShowTexture();

  // Bends the card; without corners it lies flat.
  void Bend(std::span<const CardCorner> corners);

  // On top; or, with another index than 0, so many places above the picture. It is bent with the
  // card only when `warp` is on.
  void AddDisplay(const Ref<Node>& node, double x, double y, int childIndex = 0, bool warp = false);

  int slot = 0;  // where it stands

  void Dispose() override;

 private:
  void FadeIn();

  Ref<SLScrollDataItem> card_;
  const Ref<platform::draw2d::Image> defCardImage_, cardImage_;
  base::Handle<> fade_;
  bool bent_ = false;
};

}  // namespace ui
