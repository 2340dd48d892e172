// text_field.h
// A text in a box. Sizes of the node are those of the box: setting one moves the edges and never
// stretches the letters.
//
//   auto title = MakeRef<TextField>(400, 60, "Safehouse", "", 32, 0xFFFFFF);
//   title->SetHtml("Stage <font color='#FFCC00'>3</font>");
#pragma once

#include <memory>

#include "platform/draw2d/text/text_effect.h"
#include "platform/draw2d/text/text_format.h"
#include "platform/draw2d/tree/node.h"

namespace platform::draw2d {

struct StyledText;
class TextLayout;

class TextField : public Node {
 public:
  enum class AutoSize {
    Off,
    FromLeft,  // the box grows to the right and downwards; with word wrap only downwards
    BothWays,  // the box is as large as the text, which is not wrapped
  };
  // How a field of the classic layer starts: at the top left, without word wrap. Its text begins
  // two units inside of the box.
  struct Classic {
    double width = 100, height = 100;
  };

  // Starts with word wrap, centred both ways.
  TextField(double width, double height, std::string_view text = "", std::string_view font = "",
            double size = 12, std::uint32_t colour = 0, bool bold = false);
  explicit TextField(Classic box);
  ~TextField() override;

  // Plain text; of markup, what can be read. Blanks are never merged.
  virtual std::string text() const;
  virtual void SetText(std::string_view text);
  virtual void SetHtml(std::string_view markup);  // see layout/markup.h

  // The format of texts that are set from now on, where their markup says nothing else.
  const TextFormat& defaultFormat() const { return format_; }
  void SetDefaultFormat(const TextFormat& format);
  // Formats the whole present text, over its markup, in what `format` names.
  void SetFormat(const TextFormat& format);

  // Both at once: the present text and those to come.
  std::string fontName() const { return *format_.font; }
  double fontSize() const { return *format_.size; }
  std::uint32_t colour() const { return *format_.colour; }
  bool bold() const { return *format_.bold; }
  void SetFontName(std::string_view font);
  void SetFontSize(double size);
  void SetColour(std::uint32_t rgb);
  void SetBold(bool bold);

  HAlign hAlign() const { return hAlign_; }
  VAlign vAlign() const { return vAlign_; }
  void SetAlign(HAlign across) { SetAlign(across, vAlign_); }
  void SetAlign(VAlign down) { SetAlign(hAlign_, down); }
  void SetAlign(HAlign across, VAlign down);
  bool wordWrap() const { return wordWrap_; }
  void SetWordWrap(bool on);
  // Off: line breaks are shown as blanks.
  bool multiline() const { return multiline_; }
  void SetMultiline(bool on);
  AutoSize autoSize() const { return autoSize_; }
  void SetAutoSize(AutoSize how);

  // The text without margins, as `Measure` has it, and where it stands in the box.
  double textWidth() const;
  double textHeight() const;
  Rect textBounds() const;
  // The link at a point of the own space, or "".
  std::string LinkAt(Point own) const;

  const TextEffects& effects() const { return effects_; }
  void SetEffects(TextEffects effects);

  void SetWidth(double width) override;
  void SetHeight(double height) override;

  const base::PropertyTable& properties() const override;
  static const base::PropertyTable& Properties();
  std::string shownText() const override { return text(); }

 protected:
  Rect Measure() const override;
  void Paint(Painter& painter, const Look& look) const override;

  // For fields that show something else than their text, and scroll in it.
  void Show(StyledText text);
  const TextFormat& shownFormat() const;  // at the beginning of what shows
  const TextLayout& layout() const;
  Point origin() const;  // of the laid-out text in the box
  Rect inside() const;   // the box without its margin
  Point scrolled() const { return scrolled_; }
  void ScrollTo(Point scrolled);

 private:
  struct Laid;
  Laid& Lay() const;
  void Changed();
  template <class T>
  void Change(T& member, T value);
  std::string across() const { return std::string(WordOf(hAlign_)); }
  std::string down() const { return std::string(WordOf(vAlign_)); }
  void SetAcross(std::string_view word) { SetAlign(HAlignOf(word).value_or(hAlign_)); }
  void SetDown(std::string_view word) { SetAlign(VAlignOf(word).value_or(vAlign_)); }
  void SetFilters(const base::Value& filters) { SetEffects(SharedFilter::EffectsOf(filters)); }
  // Data tunes a renderer that chose between fonts and ways of smoothing; here all texts are
  // smooth.
  void Tune(const base::Value&) {}

  TextFormat format_;  // complete
  TextEffects effects_;
  HAlign hAlign_ = HAlign::Centre;
  VAlign vAlign_ = VAlign::Centre;
  bool wordWrap_ = true, multiline_ = true;
  AutoSize autoSize_ = AutoSize::Off;
  double margin_ = 0;
  Point scrolled_;
  std::unique_ptr<Laid> laid_;
};

}  // namespace platform::draw2d
