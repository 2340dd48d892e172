// input_field.h
// A field of the classic layer that the player types into, with the system's input methods. A press
// gives it the focus; it keeps it until another field takes it, until `Blur()`, or until it leaves
// the stage. Positions and lengths are UTF-16 units.
#pragma once

#include "platform/app/text_entry.h"
#include "platform/draw2d/text/text_field.h"

namespace platform::app {
class Application;
}

namespace platform::draw2d {

class TextEditor;

namespace event {
inline const base::Name kChange = "change";    // by the player, never by the program
inline const base::Name kKeyDown = "keyDown";  // these two: app::KeyEvent
inline const base::Name kKeyUp = "keyUp";
inline const base::Name kFocusIn = "focusIn";
inline const base::Name kFocusOut = "focusOut";
// Data: "activating", "activate", "deactivate". Only where the keyboard is a part of the screen.
inline const base::Name kSoftKeyboard = "softKeyboard";
}  // namespace event

class InputField : public TextField {
 public:
  InputField(app::Application& app, double width, double height);
  ~InputField() override;

  // The program's text is not checked. The caret goes to its end.
  std::string text() const override;
  void SetText(std::string_view text) override;

  int maxChars() const;  // 0: no limit
  void SetMaxChars(int most);
  // "0-9", "a-zA-Z"; "^" excludes what follows it, "\" escapes; empty takes everything.
  std::string restriction() const;
  void SetRestriction(std::string_view characters);
  // Shows a dot for each unit and gives nothing to the clipboard.
  bool displayAsPassword() const { return password_; }
  void SetDisplayAsPassword(bool on);
  bool border() const { return border_; }
  void SetBorder(bool on) { border_ = on; }
  std::uint32_t borderColour = 0x000000;
  std::uint32_t backColour = 0;  // 0xAARRGGBB

  void Focus();
  void Blur();
  bool focused() const { return focus_.active(); }

  int caret() const;
  int selectionBegin() const;
  int selectionEnd() const;
  void Select(int begin, int end);  // the caret stands at the end

  const base::PropertyTable& properties() const override;
  static const base::PropertyTable& Properties();

 protected:
  void Paint(Painter& painter, const Look& look) const override;
  void OnRemoved() override;

 private:
  app::Application& app_;
  std::unique_ptr<TextEditor> editor_;
  base::Handle<> focus_;
  bool password_ = false, border_ = false;
};

}  // namespace platform::draw2d
