/*
 * Lays out the Android editor on what the base class has made: a bordered field at the left and
 * two buttons at the right edge share one container, which goes on top of the shade. Either button
 * ends in `Close`, which hands the text and the choice to the caller.
 */
#include "ui/widgets/typing/android_input.h"

#include <algorithm>

#include "base/numbers/rounding.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "platform/draw2d/tree/touch.h"
#include "ui/widgets/typing/sl_flash_button.h"

namespace ui {

namespace {

constexpr double kShade = 0.8;
constexpr double kFieldHeight = 200, kAroundField = 50;  // the latter beside it, in all
constexpr double kUpper = 0.33;                          // of the screen, above the keyboard

}  // namespace

AndroidInput::AndroidInput(SLUIMaker& maker, const core::InputBox& box)
    : InputOverlay(maker, box, 0, kFieldHeight) {
  const double width = maker.stagew(), height = maker.stageh();
  shade_->SetAlpha(kShade);

  const auto contain = base::MakeRef<Container>();
  const auto add = [&](const char* face, const char* text, double y, bool confirms) {
    const auto button = base::MakeRef<SLFlashButton>(maker.game.ground.library);
    button->name = confirms ? "sure" : "cancel";
    button->Init(face, face);
    button->SetPosition(width - button->width() - 20, y);
    button->AddDisplay(text, 60, -15);
    button->Listen(platform::draw2d::event::kClick,
                   {this, [this, confirms](base::Event&) { Close(confirms); }});
    contain->Add(button);
    return button;
  };
  const auto sure = add("CButton_green", "CText_sure", 30, true);
  const auto cancel = add("CButton_blue", "CText_cancel", 70 + sure->height(), false);

  field_->border = true;
  field_->SetPosition(10, 10);
  // The base made the field 0 wide, as its width depends on the buttons. On a stage of 1000 with a
  // button of 150, the field gets 800 and ends at 810, and the button starts at 830.
  field_->SetWidth(width - cancel->width() - kAroundField);
  contain->Add(field_);
  // Centred within the upper 33 percent. Where the group is taller than that, 0 keeps it from
  // leaving the screen at the top.
  contain->SetPosition(base::Half(width - contain->width()),
                       std::max(0, base::Half(height * kUpper - contain->height())));
  Add(contain);
}

}  // namespace ui
