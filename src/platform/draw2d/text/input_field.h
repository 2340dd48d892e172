// input_field.h
// A field of the classic layer that the player types into, with the system's input methods. A press
// gives it the focus; it keeps it until another field takes it, until Escape or `Blur()`, or until
// it leaves the stage. Positions and lengths are UTF-16 units.
#pragma once

#include "platform/app/input/text_entry.h"
#include "platform/draw2d/text/text_field.h"

namespace platform::app {
class Application;
struct PointerEvent;
}  // namespace platform::app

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
  void SetHtml(std::string_view markup) override;

  int maxChars() const;  // 0: no limit
  void SetMaxChars(int most);
  // "0-9", "a-zA-Z"; "^" excludes what follows it, "\" escapes; empty takes everything.
  std::string restriction() const;
  void SetRestriction(std::string_view characters);
  // Shows a dot for each unit and gives nothing to the clipboard.
  bool displayAsPassword() const { return password_; }
  void SetDisplayAsPassword(bool on);

  bool border = false;
  std::uint32_t borderColour = 0x000000;
  std::uint32_t backColour = 0;  // 0xAARRGGBB

  void Focus();
  void Blur() { focus_.Cancel(); }
  bool focused() const { return focus_.active(); }

  int caret() const;
  int selectionBegin() const;
  int selectionEnd() const;
  void Select(int begin, int end);  // the caret stands at the end

  const base::PropertyTable& properties() const override;
  static const base::PropertyTable& Properties();

 protected:
  void Paint(Painter& painter, const Look& look) const override;
  void OnRemoved() override { Blur(); }

 private:
  void OnKey(app::KeyEvent& event);
  void OnCommit(const std::string& text);
  void OnCompose(const app::Composition& composition);
  void OnBlur();
  void OnPress(base::Event& event);
  void OnPointer(app::PointerEvent& event);

  void Finish(bool changed);
  bool Edit(const app::KeyEvent& event);  // true when the text has changed
  bool EditByShortcut(const app::KeyEvent& event);
  void Copy();
  void MoveCaret(const app::KeyEvent& event);
  void MoveToLine(std::size_t to, double x, bool select);
  void Refresh();  // in the format that it has
  void Refresh(const TextFormat& format);
  void ShowCaret();
  void TellCaret();
  Rect caretArea() const;
  std::size_t PlaceAt(Point own);
  void PaintSelection(Painter& painter, const Look& look) const;

  app::Application& app_;
  std::unique_ptr<TextEditor> editor_;
  base::Handle<> focus_, drag_;
  int pointer_ = 0;        // that selects
  bool hangs_ = false;     // the caret stands at the end of a wrapped line
  double caretMoved_ = 0;  // ms; it is lit for a while then
  bool password_ = false;
};

}  // namespace platform::draw2d
