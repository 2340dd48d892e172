// node_limit.h
// Bounds what comes of a text: a byte or two of it may make a list that takes a hundred. Private to
// the readers.
#pragma once

#include <cstddef>

namespace base {

// Values in one tree; a table of 20 MB has a million and a half.
inline constexpr std::size_t kMostNodes = 5'000'000;

}  // namespace base
