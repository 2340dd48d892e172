// characters.h
// What layout and editing must know of a character: where a line may end, what stands on its own.
#pragma once

#include <cstddef>
#include <string_view>

namespace platform::draw2d {

// Reads the character at `at` and moves on, as base::NextCharacter does in UTF-8. Half a pair of
// units is U+FFFD.
char32_t NextCharacter(std::u16string_view units, std::size_t& at);

// A blank hangs over the end of a line; the no-break space does not.
constexpr bool IsBlank(char32_t c) { return c == U' ' || c == U'\t' || c == U'\u3000'; }
constexpr bool IsLineBreak(char32_t c) { return c == U'\n' || c == U'\r'; }
// As wide as the font's size: Chinese, Japanese and Korean characters, their punctuation, pictures.
bool IsWide(char32_t c);
// Belongs to the character before it: accents, variation selectors, joiners.
bool IsMark(char32_t c);
// Stays with the character before it, or with the one after it.
bool IsClosing(char32_t c);
bool IsOpening(char32_t c);

// Whether a line may end between two neighbours.
bool MayBreak(char32_t before, char32_t after);

}  // namespace platform::draw2d
