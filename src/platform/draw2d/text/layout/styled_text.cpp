#include "platform/draw2d/text/layout/styled_text.h"

#include "base/text/text.h"

namespace platform::draw2d {

void StyledText::Set(std::string_view text, const TextFormat& format) {
  units.clear();
  Append(text);
  runs.resize(1);
  runs[0].end = units.size();
  runs[0].format = format;
  runs[0].link.clear();
  runs[0].picture = {};
}

void StyledText::Append(std::string_view text) {
  for (std::size_t at = 0; at < text.size();) {
    const char32_t character = base::NextCharacter(text, at);
    if (character < 0x10000) {
      units += static_cast<char16_t>(character);
    } else {
      units += static_cast<char16_t>(0xD7C0 + (character >> 10));
      units += static_cast<char16_t>(0xDC00 + (character & 0x3FF));
    }
  }
}

std::string StyledText::plain() const { return base::ToUtf8(units); }

}  // namespace platform::draw2d
