// sl_textfield.h
// A text that changes while it is shown. It is laid out only when the text or its look is another.
//
//   auto gold = base::MakeRef<SLTextfield>(maker);
//   gold->Init({"", true, "", 24, 0xFFFFFF});
//   gold->SetText("5110");
//
// The text is read as markup and fills its box, or, with the second argument of `Init`, is shown as
// it is in a box with some room around it.
#pragma once

#include "platform/app/picture/surface.h"
#include "platform/draw2d/text/text_field.h"
#include "ui/widgets/base/sl_ui_base.h"

namespace ui {

class SLTextfield : public SLUIBase {
 public:
  static constexpr const char* DEFAULTFONT = "bmfont_Tahoma";

  using SLUIBase::SLUIBase;

  // text, plain = false, font, size = 12, colour = 0, bold = false
  void Init(Arguments arguments) override;

  const std::string& text() const { return text_; }
  void SetText(const std::string& text);
  // Off for what players typed: "a<b>c" stays "a<b>c".
  bool markup = true;

  // The look of texts that are set from now on; setting the same one again shows it.
  const platform::draw2d::TextFormat& textformat() const { return format_; }
  void SetTextformat(const platform::draw2d::TextFormat& format);
  // In what it names.
  void SetFormat(const platform::draw2d::TextFormat& format);
  // As data tells it: a format, the name of one, or pairs. Nothing known changes nothing.
  void TakeFormat(const Value& format);

  // Outlines, shadows and changes of colour, at once: a list of filters or of their names, and one
  // more by its name.
  const Value& textFilters() const { return textFilters_; }
  void SetTextFilters(const Value& filters);
  const std::string& filters() const { return filters_; }
  void SetFilters(const std::string& name);

  // The box; below 0, as large as the text. Lines are broken only with `wordWrap`.
  int textWidth() const { return textWidth_; }
  int textHeight() const { return textHeight_; }
  void SetTextWidth(int width) { Change(textWidth_, width); }
  void SetTextHeight(int height) { Change(textHeight_, height); }  // of a plain text
  bool wordWrap() const { return wordWrap_; }
  void SetWordWrap(bool on) { Change(wordWrap_, on); }
  bool multiline() const { return multiline_; }
  void SetMultiline(bool on) { Change(multiline_, on); }
  // A dot for each character.
  bool displayAsPassword() const { return displayAsPassword_; }
  void SetDisplayAsPassword(bool on) { Change(displayAsPassword_, on); }
  // As markup in any case.
  bool allUseDevFont() const { return allUseDevFont_; }
  void SetAllUseDevFont(bool on);
  // A picture of the atlases that has the text's digest as its name goes before the text.
  bool textToImage = false;

  // Of the text, without the own scale.
  double width() const override { return size().width; }
  double height() const override { return size().height; }
  void SetWidth(double width) override { ScaleToWidth(width); }
  void SetHeight(double height) override { ScaleToHeight(height); }

  void Dispose() override;

  static const base::PropertyTable& Properties();
  const base::PropertyTable& properties() const override { return Properties(); }

 private:
  bool plain() const { return plain_ && !allUseDevFont_; }
  void Render();
  void FitBox();
  void ShowFilters();
  platform::app::Size size() const;
  template <class T>
  void Change(T& member, T value) {
    refresh_ = refresh_ || member != value;
    member = value;
  }

  // By name.
  Value formatValue() const;
  void SetFormatValue(const Value& format);
  void SetFormatPairs(const Value& pairs);
  void SetFontName(const std::string& font) { SetFormat({.font = font}); }
  void SetFontSize(int size) { SetFormat({.size = size}); }
  void SetColour(std::uint32_t rgb) { SetFormat({.colour = rgb}); }
  void SetBold(bool bold) { SetFormat({.bold = bold}); }
  void SetAcross(const std::string& word);
  void SetDown(const std::string& word);

  std::string text_;
  bool refresh_ = false;  // the same text would look another way
  bool plain_ = false, allUseDevFont_ = false;
  bool wordWrap_ = false, multiline_ = true, displayAsPassword_ = false;
  int textWidth_ = -1, textHeight_ = -1;
  platform::draw2d::TextFormat format_;
  Value textFilters_;
  std::string filters_;
  Ref<platform::draw2d::TextField> field_;
  Ref<platform::draw2d::Image> picture_;  // instead of the field
};

}  // namespace ui
