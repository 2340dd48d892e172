#include "platform/draw2d/text/measure.h"

#include <cmath>

#include "platform/draw2d/text/layout/markup.h"
#include "platform/draw2d/text/layout/text_layout.h"

namespace platform::draw2d {
namespace {

app::Size SizeOf(const StyledText& text, std::optional<double> width) {
  static TextLayout layout;  // keeps its memory
  layout.Lay(text, {width.value_or(kAnyWidth)});
  return {layout.width(), layout.height()};
}

}  // namespace

app::Size Measure(std::string_view text, const TextFormat& format, std::optional<double> width) {
  static StyledText styled;
  styled.Set(text, format);
  return SizeOf(styled, width);
}

app::Size MeasureHtml(std::string_view markup, const TextFormat& format,
                      std::optional<double> width) {
  return SizeOf(ReadMarkup(markup, format), width);
}

double EvenWidth(std::string_view markup, const TextFormat& format, double width) {
  const double height = MeasureHtml(markup, format, width).height;
  double tooNarrow = 0, enough = std::ceil(width);
  while (enough - tooNarrow > 1) {
    const double between = std::floor((tooNarrow + enough) / 2);
    (MeasureHtml(markup, format, between).height > height ? tooNarrow : enough) = between;
  }
  return enough;
}

}  // namespace platform::draw2d
