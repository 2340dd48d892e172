// markup.h
// Reads the small part of HTML that texts are written in: p (align), br, b, i, u, font (color,
// size, face), a (href), img (src, width, height), and entities. Unknown tags vanish and their
// content stays; a "<" that opens no tag is text. Broken markup never fails.
#pragma once

#include <string>
#include <string_view>

#include "platform/draw2d/text/layout/styled_text.h"

namespace platform::draw2d {

// `format` is what the text has where the markup says nothing.
StyledText ReadMarkup(std::string_view markup, const TextFormat& format);
// Markup that shows this text as it is: for what players write.
std::string EscapeMarkup(std::string_view text);
// The same markup with an end to all that it has left open, so that more may follow.
std::string CloseMarkup(std::string_view markup);

}  // namespace platform::draw2d
