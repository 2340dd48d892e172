// sl_input_text_field.h
// What was typed, in a line of a screen: a tap opens the editor, and what the player confirms there
// stands here from then on. While nothing is typed, a tip shows.
#pragma once

#include "core/slots.h"
#include "platform/draw2d/tree/quad.h"
#include "ui/widgets/texts/sl_textfield.h"
#include "ui/widgets/typing/input_overlay.h"

namespace ui {

class SLInputTextField : public Widget {
 public:
  explicit SLInputTextField(SLUIMaker& maker) : maker_(maker) {}

  // device fonts = false, colours of the border and of the back, 0xAARRGGBB = none,
  // InputChangeCall.
  void Init(Arguments arguments) override;

  // By which the maker finds it.
  std::string moduleName, myKey;
  // Told of the text after each edit that was confirmed.
  Value InputChangeCall;

  std::string text() const { return text_ ? text_->text() : ""; }
  void SetText(const std::string& text);
  void SetInputTip(const std::string& tip);
  // As data tells it; see `SLTextfield::TakeFormat`.
  void SetFormat(const Value& format);
  void SetInputFormat(const Value& format);  // of the tip

  // Of the room for the text. Without one it is as large as the text.
  void SetWidth(double width) override;
  void SetHeight(double height) override;
  // Border and back are as large as the text, whatever the size is.
  bool autoSize = false;
  std::string layout;  // "left", "center" or "right": where a text stands in its width
  void SetBorder(std::uint32_t argb);
  void SetBackColor(std::uint32_t argb);

  // Dots instead of what was typed.
  bool displayAsPassword() const { return editing_.asPassword; }
  void SetDisplayAsPassword(bool on);
  // A password stays one while the player looks at it.
  bool isSecret() const { return secret_; }
  bool input = true;  // off: taps do nothing
  // Opens the editor, as a tap does.
  void Edit();

  void TouchEventCallback(SLMouseEvent::Type type, double x, double y, bool active) override;
  void Dispose() override;

  static const base::PropertyTable& Properties();
  const base::PropertyTable& properties() const override { return Properties(); }

 private:
  using Image = platform::draw2d::Image;
  enum Side { kLeft, kTop, kRight, kBottom, kSides };

  Ref<SLTextfield> AddText(bool useDevFont);
  void ShowTip();
  void ShowWordWrap();
  void Refresh();
  void PlaceText(double y);
  void SizeFrame(double width, double height);
  void FitTouches();
  Ref<SLInputTextField> Next();
  void OnEdited(const std::string& text, bool confirmed);

  // By name.
  void SetUseDevFont(bool on);
  void SetInputUseDevFont(bool on);
  void SetMultiline(bool on);
  void SetWordWrap(bool on);
  void SetMaxChars(int most) { editing_.maxChars = most; }
  void SetRestrict(const std::string& characters) { editing_.restrict = characters; }
  const std::string& prompt() const { return editing_.prompt; }
  void SetPrompt(const std::string& prompt) { editing_.prompt = prompt; }

  SLUIMaker& maker_;
  Ref<SLTextfield> text_, tip_;  // none: it has not begun
  Ref<Image> back_, border_[kSides];
  Ref<platform::draw2d::Quad> touches_;  // where it is touched
  double width_ = 0, height_ = 0;        // 0: not set
  bool wordWrap_ = false, pressed_ = false, secret_ = false;
  core::InputBox editing_;     // how the editor opens
  Weak<InputOverlay> editor_;  // the one that this item has opened
};

}  // namespace ui
