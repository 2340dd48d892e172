// input_text_box.h
// The editor of all other devices: a dialog that asks for a text. Enter and a tap beside it confirm
// as its button does.
#pragma once

#include "ui/widgets/typing/input_overlay.h"

namespace ui {

class InputTextBox : public InputOverlay {
 public:
  InputTextBox(SLUIMaker& maker, const core::InputBox& box);

 private:
  void OnEnter() override { Close(true); }
  void OnBeside(base::Event& event);
  void AddField(const Ref<Node>& back, double prompt);

  const Ref<Container> dialog_;
};

}  // namespace ui
