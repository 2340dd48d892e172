// text_layout.h
// Breaks a text into lines and says where each glyph stands. All fields, measures and drawings use
// this one engine, so one text has one size everywhere. Lengths are units; places in the text are
// UTF-16 units.
#pragma once

#include <limits>

#include "platform/draw2d/text/font/typeface.h"
#include "platform/draw2d/text/layout/styled_text.h"

namespace platform::draw2d {

inline constexpr double kAnyWidth = std::numeric_limits<double>::infinity();

class TextLayout {
 public:
  struct Options {
    double width = kAnyWidth;  // lines that are longer are wrapped
    bool multiline = true;     // without, line breaks are blanks
  };

  // What the glyphs of one run have in common.
  struct Style {
    const Typeface* face = nullptr;  // whose lines it stands on
    double size = 0, leading = 0;
    double picture = 0;  // height of an inline picture
    std::uint32_t colour = 0;
    bool italic = false, underline = false;
    std::optional<HAlign> align{};
    std::uint32_t endGlyph = 0;
  };
  struct Line {
    std::uint32_t begin = 0, end = 0;            // units; a line break belongs to no line
    std::uint32_t firstGlyph = 0, endGlyph = 0;  // with the blanks that hang over its end
    double x = 0, width = 0;                     // without them
    double top = 0, height = 0, baseline = 0;    // from the top of the text
    double leading = 0;
    std::optional<HAlign> align{};
  };

  void Lay(const StyledText& text, const Options& options);

  // Bare, without margins; rounded up to whole units.
  double width() const { return width_; }
  double height() const { return height_; }

  const std::vector<Line>& lines() const { return lines_; }
  const std::vector<Glyph>& glyphs() const { return glyphs_; }
  const std::vector<Style>& styles() const { return styles_; }

  // Moves the lines to where they stand in a box of that width.
  void Align(double boxWidth, HAlign usual);

  // For the caret and for taps; x counts from the left edge of the box. A place between two lines
  // belongs to the lower one, unless the caret `hangs` at the end of the upper one.
  std::size_t LineOf(std::size_t unit, bool hangs = false) const;
  std::size_t LineAt(double y) const;
  double XOf(const Line& line, std::size_t unit) const;
  std::size_t UnitAt(const Line& line, double x) const;     // the nearest place between two
  std::size_t UnitUnder(const Line& line, double x) const;  // the character that is there

 private:
  void Shape(std::u16string_view units, std::size_t begin, const TextRun& run);
  void Wrap(std::u16string_view units, std::uint32_t begin, std::uint32_t end, double width);
  void EndLine(std::u16string_view units, std::uint32_t begin, std::uint32_t end);
  void Stack();

  std::vector<Glyph> glyphs_;
  std::vector<Style> styles_;
  std::vector<Line> lines_;
  double width_ = 0, height_ = 0;
  double blank_ = 0;  // width of an empty text
};

}  // namespace platform::draw2d
