/*
 * Shows lines of text in a bordered box that is rebuilt for each new line, with the earlier text
 * carried over. Without a stage the line is dropped, not kept for later.
 */
#include "core/overlay/base_tip.h"

#include "platform/draw2d/tree/quad.h"

namespace core {

using platform::draw2d::Container;
using platform::draw2d::Quad;
using platform::draw2d::TextField;

void BaseTip::ShowBaseTip(const std::string& text) {
  if (text.empty() || !sysCtn_->stage()) return;
  // Read first, because HideBaseTip lets go of the field.
  const std::string before = field_ ? field_->text() + "\n" : "";
  HideBaseTip();
  field_ = base::MakeRef<TextField>(TextField::Classic{});
  field_->SetAutoSize(TextField::AutoSize::FromLeft);
  field_->SetText(before + text);
  box_ = base::MakeRef<Container>();
  // Two larger than the field each way; paper and text at 1, 1 leave a black border one wide.
  box_->Add(base::MakeRef<Quad>(field_->width() + 2, field_->height() + 2, 0x000000));
  const auto paper = base::MakeRef<Quad>(field_->width(), field_->height(), 0xFFFFFF);
  box_->Add(paper);
  box_->Add(field_);
  paper->SetPosition(1, 1);
  field_->SetPosition(1, 1);
  sysCtn_->Add(box_);
}

void BaseTip::HideBaseTip() {
  if (box_) box_->Dispose();
  box_.reset();
  field_.reset();
}

}  // namespace core
