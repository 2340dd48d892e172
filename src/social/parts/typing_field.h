// typing_field.h
// Where the player types on the classic layer. On phones a tap opens the device's own editor, and
// what it gives back stands in the field.
#pragma once

#include "platform/draw2d/text/input_field.h"
#include "social/parts/pictures.h"

namespace social {

class TypingField : public Container {
 public:
  struct Options {
    double width, height;
    double letters = 25;  // their size
    int maxChars = 0;
    bool multiline = false;
  };
  TypingField(core::GameManager& game, const Options& options);

  const Ref<platform::draw2d::InputField> field;
  void SetWidth(double width) override;
  // The cursor stands in it. On phones that waits for a tap: half the screen would be keyboard.
  void Begin();

 private:
  bool hasKeys() const;
  void OpenEditor();

  core::GameManager& game_;
};

}  // namespace social
