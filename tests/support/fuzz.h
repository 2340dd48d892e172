// fuzz.h
// FUZZ(input) { ... } is the body that gets one random text after the other. It must not crash,
// hang or take much memory, whatever comes; `Require` states what must hold besides.
#pragma once

#include <cstddef>
#include <cstdint>
#include <cstdlib>
#include <string>
#include <string_view>

inline void Require(bool holds) {
  if (!holds) std::abort();
}

// A valid sample with the changes that the input names: where (two bytes) and the new byte.
inline std::string Patched(std::string sample, std::string_view input) {
  for (std::size_t i = 0; i + 2 < input.size(); i += 3) {
    const auto high = static_cast<unsigned char>(input[i]);
    const auto low = static_cast<unsigned char>(input[i + 1]);
    sample[(high << 8 | low) % sample.size()] = input[i + 2];
  }
  return sample;
}

#define FUZZ(input)                                                                   \
  static void Fuzz(std::string_view input);                                           \
  extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) { \
    Fuzz({reinterpret_cast<const char*>(data), size});                                \
    return 0;                                                                         \
  }                                                                                   \
  static void Fuzz(std::string_view input)
