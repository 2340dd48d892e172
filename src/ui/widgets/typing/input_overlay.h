// input_overlay.h
// Where the player types: an editor above the whole screen, with the device's own text entry. It
// stands from its opening to its one answer, and nothing below it is touched meanwhile. Which of
// the two editors opens, the device decides.
//
//   game.ShowInputTextBox({.callBack = {this, &User::OnName}, .text = name, .maxChars = 6});
#pragma once

#include "core/slots.h"
#include "platform/draw2d/text/input_field.h"
#include "platform/draw2d/tree/quad.h"
#include "ui/sl_ui_maker.h"

namespace ui {

class InputOverlay : public Container {
 public:
  // Instead of one that is open, whose caller hears nothing more. Disposing it closes it without an
  // answer, and so does the end of whom it would answer.
  static Ref<InputOverlay> Show(SLUIMaker& maker, const core::InputBox& box);
  static void Hide(SLUIMaker& maker);

  void SetDisplayAsPassword(bool on) { field_->SetDisplayAsPassword(on); }
  // Where Tab leads, which confirms, too; without it the key does nothing.
  base::Callback<> next;

 protected:
  InputOverlay(SLUIMaker& maker, const core::InputBox& box, double width, double height);

  using Field = platform::draw2d::InputField;
  using Shade = platform::draw2d::Quad;
  const Ref<Field> field_;  // to be added by each editor
  const Ref<Shade> shade_;  // over the whole screen
  virtual void OnEnter() {}

  // Answers, and is gone.
  void Close(bool confirmed);

 private:
  void OnAdded() override;
  void OnRemoved() override;
  void OnKey(base::Event& event);
  void CutAtLineBreak();

  const Weak<SLUIMaker> maker_;  // at the program's end it may go first
  const bool multiline_;
  bool enterWasLast_ = false;  // of all keys
  base::Callback<const std::string&, bool> answer_;
};

}  // namespace ui
