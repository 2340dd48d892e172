#include "world/objects/things/cross_object.h"

namespace world {

void CrossObject::ParseResourcePlayOK() {
  DisplayObject::ParseResourcePlayOK();
  if (!valid() || second_) return;
  second_ = base::MakeRef<DisplayObject>(world);
  second_->id = id + "_CrossTexutre_2";
  second_->LookLike(*this);
  second_->LoadLike(*this);
  second_->pointer->rotationY = 90;
  pointer->Add(second_->pointer);
}

bool CrossObject::Update() {
  const bool moved = DisplayObject::Update();
  if (second_) {
    second_->isUpdate = false;
    second_->Update();
  }
  return moved;
}

void CrossObject::Release(double keepSeconds) {
  if (second_) second_->Release(keepSeconds);
  second_ = {};
  DisplayObject::Release(keepSeconds);
}

}  // namespace world
