/*
 * Opens, runs and closes the editor above the screen. `Show` picks the kind by the device, puts it
 * on the top layer and focuses its field; from then on keys and changes of the field come here,
 * and `Close` gives the answer. While the overlay is in the tree it holds back the maker's clicks
 * under its own name, and leaving the tree releases them.
 */
#include "ui/widgets/typing/input_overlay.h"

#include "core/game_manager.h"
#include "core/ground.h"
#include "device/device.h"
#include "device/screen/device_manager.h"
#include "platform/draw2d/tree/touch.h"
#include "ui/widgets/typing/android_input.h"
#include "ui/widgets/typing/input_text_box.h"

namespace ui {

namespace event = platform::draw2d::event;
namespace key = platform::app::key;
using platform::app::KeyEvent;

namespace {

constexpr const char* kName = "inputOverlay";  // of the one that is open, and of its hold
constexpr double kFontSize = 24;

}  // namespace

Ref<InputOverlay> InputOverlay::Show(SLUIMaker& maker, const core::InputBox& box) {
  // The old one goes first: both share one name, so its removal would otherwise release the hold
  // that the new one has just taken.
  Hide(maker);
  core::Ground& ground = maker.game.ground;
  Ref<InputOverlay> overlay;
  if (ground.app.device.facts.android()) {
    overlay = base::MakeRef<AndroidInput>(maker, box);
  } else {
    overlay = base::MakeRef<InputTextBox>(maker, box);
  }
  ground.device.layers.topCtn->Add(overlay);
  overlay->field_->Focus();
  return overlay;
}

void InputOverlay::Hide(SLUIMaker& maker) {
  if (const auto open = maker.game.ground.device.layers.topCtn->Find(kName)) open->Dispose();
}

InputOverlay::InputOverlay(SLUIMaker& maker, const core::InputBox& box, double width, double height)
    : field_(base::MakeRef<Field>(maker.game.ground.app, width, height)),
      shade_(base::MakeRef<Shade>(maker.stagew(), maker.stageh())),
      maker_(&maker),
      multiline_(box.multiline),
      answer_(box.callBack) {
  name = kName;
  Add(shade_);
  field_->SetDefaultFormat({.size = kFontSize, .colour = 0x000000});
  // Also for a box of one line, so that a long text wraps; the line break that Enter brings is
  // taken out by `CutAtLineBreak`.
  field_->SetMultiline(true);
  field_->SetWordWrap(true);
  field_->SetMaxChars(box.maxChars);
  field_->SetRestriction(box.restrict);
  field_->SetDisplayAsPassword(box.asPassword);
  field_->SetText(box.text);
  field_->Listen(event::kKeyDown, {this, &InputOverlay::OnKey});
  field_->Listen(event::kChange, {this, [this](base::Event&) { CutAtLineBreak(); }});
  Listen(event::kPress, {this, [](base::Event& press) { press.Stop(); }});
  // The callback empties when its target ends, and the next frame then closes the editor. A box
  // that came without a callback is not watched, or it would close at once.
  if (answer_) {
    Listen(event::kFrame, {this, [this](base::Event&) {
                             if (!answer_) Dispose();
                           }});
  }
}

void InputOverlay::OnAdded() {
  if (maker_) maker_->SetAllClickState(false, kName);
}
void InputOverlay::OnRemoved() {
  if (maker_) maker_->SetAllClickState(true, kName);
}

void InputOverlay::Close(bool confirmed) {
  // Callback and text are taken out before `Dispose`, and the call comes last, so whoever is told
  // may open another editor at once.
  const auto answer = std::exchange(answer_, {});
  const std::string text = field_->text();
  Dispose();
  answer(text, confirmed);
}

// ---- Keys

void InputOverlay::OnKey(base::Event& event) {
  const KeyEvent& pressed = static_cast<const KeyEvent&>(event);
  enterWasLast_ = pressed.code == key::kEnter || pressed.character == key::kEnter;
  if (enterWasLast_) OnEnter();
  if (pressed.code == key::kEscape) Close(false);
  if (pressed.code != key::kTab || !next) return;
  // Copied, since `Close` disposes the overlay that owns it. It runs after the answer, so this
  // text is stored before the next editor opens.
  const auto goOn = next;
  Close(true);
  goOn();
}

// What stands behind it goes too.
void InputOverlay::CutAtLineBreak() {
  // Only a break after Enter is cut: Enter between "ab" and "cd" leaves "ab", while pasted lines
  // stay.
  if (multiline_ || !enterWasLast_) return;
  const std::string text = field_->text();
  if (const auto end = text.find_first_of("\r\n"); end != text.npos) {
    field_->SetText(text.substr(0, end));
  }
}

}  // namespace ui
