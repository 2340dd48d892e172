#include "platform/draw2d/text/measure.h"

#include <algorithm>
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

double FittingSize(std::string_view text, const TextFormat& format, double width) {
  return format.size.value_or(12) * std::min(1.0, width / Measure(text, format).width);
}

double FittingHtmlSize(std::string_view markup, const TextFormat& format, double width) {
  return format.size.value_or(12) * std::min(1.0, width / MeasureHtml(markup, format).width);
}

void Shorten(StyledText& text, double width) {
  static TextLayout layout;
  layout.Lay(text, {.multiline = false});
  if (text.units.empty() || layout.width() <= width) return;
  const double dots = Measure("…", text.runs[0].format).width;
  const std::size_t cut = layout.UnitUnder(layout.lines()[0], width - dots);
  const auto last =
      std::ranges::find_if(text.runs, [cut](const TextRun& run) { return run.end > cut; });
  const TextRun end{cut + 1, last->format};
  last->end = cut;
  text.runs.erase(last + 1, text.runs.end());
  text.runs.push_back(end);
  text.units.resize(cut);
  text.Append("…");
}

}  // namespace platform::draw2d
