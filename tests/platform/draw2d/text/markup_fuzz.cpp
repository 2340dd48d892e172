// Texts that players send each other are markup: whatever they write can be read and laid out.
#include "platform/draw2d/text/layout/markup.h"
#include "platform/draw2d/text/layout/text_layout.h"
#include "tests/support/fuzz.h"

FUZZ(input) {
  using namespace platform::draw2d;
  const StyledText text = ReadMarkup(input, {.size = 20});
  Require(!text.runs.empty() && text.runs.back().end == text.units.size());
  TextLayout layout;
  for (const double width : {kAnyWidth, 100.0, 0.0}) {
    layout.Lay(text, {.width = width});
    Require(!layout.lines().empty() && layout.lines().back().end == text.units.size());
  }
}
