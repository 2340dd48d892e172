// json_plain.h
// Most text in JSON needs no second look. Private to its reader and writer.
#pragma once

#include <cstdint>
#include <cstring>

namespace base {

// True when none of the eight bytes is a quote, a backslash, a control character or beyond ASCII.
inline bool EightPlain(const char* text) {
  constexpr std::uint64_t each = 0x0101010101010101;
  std::uint64_t eight;
  std::memcpy(&eight, text, 8);
  const std::uint64_t quotes = (eight ^ each * '"') - each;
  const std::uint64_t slashes = (eight ^ each * '\\') - each;
  return !((quotes | slashes | (eight - each * 0x20) | eight) & each * 0x80);
}

}  // namespace base
