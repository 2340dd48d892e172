// scrambled.h
// Model files may be stored scrambled, so that other programs don't open them. A mark stands in
// front; two digits stand where the format's first two letters were, and choose the blocks that
// have changed places. The content tool scrambles, `DecodeModel` restores.
#pragma once

#include <algorithm>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "base/text/text.h"

namespace platform::draw3d::scrambled {

inline constexpr std::string_view kMark = "SafeMix1";
inline constexpr std::size_t kFirst = 16, kDistance = 512, kLength = 256, kBase = 16;

// The head stays, for it tells which letters are missing, and a block never meets its partner.
static_assert(kFirst >= 16 && kDistance >= kLength);

// Exchanges the two blocks that the first or the second digit (0 or 1) chose, if the file, without
// its mark, is long enough. Restoring begins with the second digit, scrambling with the first.
inline void Exchange(std::span<std::uint8_t> file, int which) {
  const int digit = base::DigitOf(static_cast<char>(file[which]));
  const std::size_t first =
      (digit < 10 ? digit : 0) * (which == 0 ? kBase : kBase * kBase) + kFirst;
  if (file.size() < first + kDistance + kLength) return;
  const auto block = file.subspan(first, kLength);
  std::swap_ranges(block.begin(), block.end(), block.begin() + kDistance);
}

// The file as it was. Throws base::DataError when it is none that the game reads.
std::vector<std::uint8_t> Restore(std::span<const std::uint8_t> scrambled);

}  // namespace platform::draw3d::scrambled
