// android_input.h
// The editor of Android devices: a field and two buttons in the upper part of the screen, where the
// device's keyboard leaves room.
#pragma once

#include "ui/widgets/typing/input_overlay.h"

namespace ui {

class AndroidInput : public InputOverlay {
 public:
  AndroidInput(SLUIMaker& maker, const core::InputBox& box);
};

}  // namespace ui
