// mask_move.h
// A thing that moves behind a window standing still, for as long as this is held. Then it stands
// above its neighbours.
#pragma once

#include "ui/widget.h"

namespace ui {

class MaskMove : public base::Counted {
 public:
  // `window` in the space of its parent.
  MaskMove(const Ref<Node>& target, const Rect& window)
      : target_(target), parent_(target->parent()) {
    if (!parent_) return;
    clip_->SetClip(window);
    clip_->Add(target);
    parent_->Add(clip_);
  }

 protected:
  void OnReleased() override {
    const Ref<Container> parent = parent_.Lock();
    if (parent && target_->parent() == clip_.get()) parent->Add(target_);
    clip_->RemoveFromParent();
  }

 private:
  const Ref<Node> target_;
  const Weak<Container> parent_;
  const Ref<Container> clip_ = base::MakeRef<Container>();
};

}  // namespace ui
