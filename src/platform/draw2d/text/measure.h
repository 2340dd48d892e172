// measure.h
// How much room a text takes: the widest line by the height of all lines, in whole units, without
// the margins that callers add. An empty text takes the room of a blank. Fields of every kind agree
// with it.
#pragma once

#include <optional>
#include <string_view>

#include "platform/app/picture/surface.h"
#include "platform/draw2d/text/text_format.h"

namespace platform::draw2d {

struct StyledText;

// Wrapped where lines are longer than `width`, if there is one.
app::Size Measure(std::string_view text, const TextFormat& format,
                  std::optional<double> width = {});
app::Size MeasureHtml(std::string_view markup, const TextFormat& format,
                      std::optional<double> width = {});
// The narrowest width at which it has no more lines than at `width`: they are about equally long,
// and no single letter is left for the last one.
double EvenWidth(std::string_view markup, const TextFormat& format, double width);
// The size of letters at which one line fits: that of the format, or a smaller one.
double FittingSize(std::string_view text, const TextFormat& format, double width);
double FittingHtmlSize(std::string_view markup, const TextFormat& format, double width);
// One line that is longer ends with "…".
void Shorten(StyledText& text, double width);

}  // namespace platform::draw2d
