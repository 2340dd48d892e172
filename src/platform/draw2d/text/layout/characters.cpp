/*
 * Sorts characters by fixed tables and decides from them where a line may end. NextCharacter first
 * joins UTF-16 units into the whole characters that the other functions take.
 */
#include "platform/draw2d/text/layout/characters.h"

#include <algorithm>

namespace platform::draw2d {
namespace {

struct Range {
  char32_t first, last;
};

template <std::size_t N>
bool Holds(const Range (&ranges)[N], char32_t c) {
  // Finds the first range that begins after `c`, so only the one before it can hold `c`. The
  // tables must therefore be sorted and must not overlap.
  const auto* next = std::upper_bound(std::begin(ranges), std::end(ranges), c,
                                      [](char32_t at, const Range& r) { return at < r.first; });
  return next != std::begin(ranges) && c <= std::prev(next)->last;
}

constexpr Range kWide[] = {{0x1100, 0x11FF},   {0x2E80, 0xA4CF},  {0xA960, 0xA97F},
                           {0xAC00, 0xD7FF},   {0xF900, 0xFAFF},  {0xFE30, 0xFE4F},
                           {0xFF01, 0xFF60},   {0xFFE0, 0xFFE6},  {0xFFFC, 0xFFFC},
                           {0x1F000, 0x1FAFF}, {0x20000, 0x3FFFF}};

constexpr Range kMarks[] = {
    {0x0300, 0x036F}, {0x0483, 0x0489}, {0x200C, 0x200D},   {0x20D0, 0x20F0},   {0x3099, 0x309A},
    {0xFE00, 0xFE0F}, {0xFE20, 0xFE2F}, {0x1F3FB, 0x1F3FF}, {0xE0020, 0xE007F}, {0xE0100, 0xE01EF}};

constexpr std::u32string_view kClosing =
    U"!%),.:;?]}¢°·’”†‡‰′″℃‥…、。々〉》」』】〕〗〙〛〞〟ーゝゞ"
    U"﹐﹑﹒﹔﹕﹖﹗﹚﹜﹞！％），．：；？］｝～｡｣､";
constexpr std::u32string_view kOpening = U"([{‘“〈《「『【〔〖〘〚〝﹙﹛﹝（［｛｢";

}  // namespace

char32_t NextCharacter(std::u16string_view units, std::size_t& at) {
  const char32_t unit = units[at++];
  if (unit < 0xD800 || unit > 0xDFFF) return unit;
  if (unit > 0xDBFF || at == units.size()) return 0xFFFD;
  const char32_t second = units[at];
  // The second unit is not consumed here, so the next call reads it on its own.
  if (second < 0xDC00 || second > 0xDFFF) return 0xFFFD;
  ++at;
  // 0xD83D and 0xDE00 give 0x10000 + 0xF400 + 0x200 = 0x1F600.
  return 0x10000 + ((unit - 0xD800) << 10) + (second - 0xDC00);
}

bool IsWide(char32_t c) { return c >= 0x1100 && Holds(kWide, c); }

bool IsMark(char32_t c) { return c >= 0x0300 && Holds(kMarks, c); }

bool IsClosing(char32_t c) { return kClosing.find(c) != kClosing.npos; }

bool IsOpening(char32_t c) { return kOpening.find(c) != kOpening.npos; }

bool MayBreak(char32_t before, char32_t after) {
  // The order matters: a blank or mark stays with what precedes it, even after another blank.
  // Between two narrow letters there is no break; next to a wide character there is one, unless
  // punctuation holds the two together.
  if (IsBlank(after) || IsMark(after)) return false;
  if (IsBlank(before)) return true;
  if (!IsWide(before) && !IsWide(after)) return false;
  return !IsClosing(after) && !IsOpening(before);
}

}  // namespace platform::draw2d
