// checks.h
// How all readers of model files look at numbers from outside, and name what is wrong and where.
#pragma once

#include <fmt/format.h>

#include <cmath>

#include "base/text/bytes.h"

namespace platform::draw3d {

template <class... Args>
void Check(bool good, fmt::format_string<Args...> reason, Args&&... args) {
  if (!good) throw base::DataError(fmt::format(reason, std::forward<Args>(args)...));
}

// Before memory is taken for `count` things of `size` bytes each.
inline void CheckLeft(const base::Bytes& chunk, std::size_t count, std::size_t size) {
  Check(count * size <= chunk.left(), "{} entries of {} bytes, but {} bytes left", count, size,
        chunk.left());
}

// Puts the place before the reason of an error.
template <class Read>
auto ReadAt(std::string_view place, Read&& read) {
  try {
    return read();
  } catch (const base::DataError& error) {
    throw base::DataError(fmt::format("{}: {}", place, error.what()));
  }
}

inline float ReadFloat(base::Bytes& chunk) {
  const float number = chunk.ReadLeF32();
  Check(std::isfinite(number), "a number that is none");
  return number;
}

template <class Vector>
Vector ReadFloats(base::Bytes& chunk) {
  Vector vector{};
  for (int i = 0; i < Vector::length(); ++i) vector[i] = ReadFloat(chunk);
  return vector;
}

}  // namespace platform::draw3d
