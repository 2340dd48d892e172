/*
 * Makes a button of two stacked faces, of which one is visible at a time, switched by press,
 * release and leaving. `Init` comes first, as the faces give the size by which further symbols are
 * placed. Those symbols keep the place they were asked for, so that it can be worked out again
 * after each change of size.
 */
#include "ui/widgets/typing/sl_flash_button.h"

#include "base/numbers/rounding.h"
#include "platform/draw2d/paint/symbol_library.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/touch.h"

namespace ui {

using platform::draw2d::TextField;
namespace event = platform::draw2d::event;

void SLFlashButton::Init(std::string_view up, std::string_view down, std::string_view label,
                         const platform::draw2d::TextFormat& format) {
  childrenTouchable = false;
  // Both are made before either is added: if one is missing, nothing is shown and no listener is
  // set, and `Resize` later finds no face and returns.
  const NodeRef upFace = library_.Make(up), downFace = library_.Make(down);
  if (!upFace || !downFace) return;
  up_ = upFace;
  down_ = downFace;
  Add(up_);
  Add(down_);
  if (!label.empty()) {
    const auto text = base::MakeRef<TextField>(TextField::Classic{});
    text->SetDefaultFormat(format);
    text->SetAutoSize(TextField::AutoSize::FromLeft);
    text->SetText(label);
    text->SetPosition(base::Half(width() - text->width()), base::Half(height() - text->height()));
    Add(text);
  }
  Press(false);
  const auto show = [this](bool down) { return [this, down](base::Event&) { Press(down); }; };
  Listen(event::kPress, {this, show(true)});
  Listen(event::kRelease, {this, show(false)});
  // A pointer that slides off while pressed brings no release here, so leaving restores the upper
  // face as well.
  Listen(event::kOut, {this, show(false)});
}

void SLFlashButton::Press(bool down) {
  up_->SetVisible(!down);
  down_->SetVisible(down);
}

void SLFlashButton::Resize(const NodeRef& face, double width, double height) {
  if (!face) return;
  face->SetWidth(width);
  face->SetHeight(height);
  // Centred symbols move with the new size: one of 60 stands at 30 in a button of 120, and at 50
  // once it is 160 wide. Fixed places stay.
  for (const Display& display : displays_) Place(display);
}

void SLFlashButton::AddDisplay(std::string_view symbol, double x, double y) {
  const NodeRef node = library_.Make(symbol);
  if (!node) return;
  Add(node);
  displays_.push_back({node, x, y});
  Place(displays_.back());
}

void SLFlashButton::Place(const Display& display) {
  const auto& [node, x, y] = display;
  node->SetPosition(x == CENTRED ? base::Half(width() - node->width()) : x,
                    y == CENTRED ? base::Half(height() - node->height()) : y);
}

}  // namespace ui
