// reading.h
// Characters come from tables that count their parts: {"termNum": 2, "term0": …, "term1": …}.
#pragma once

#include <fmt/format.h>

#include <stdexcept>
#include <vector>

#include "base/value/value.h"

namespace ai {

// Thrown by a character that cannot be read; the text says what is wrong.
class CharacterError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

inline constexpr int kMostParts = 1000;  // of one kind; far beyond any use

inline int CountOf(const base::Value& record, const char* key) {
  const int count = record[key].toInt();
  if (count > kMostParts) throw CharacterError(fmt::format("{} is {}", key, count));
  return count < 0 ? 0 : count;
}

// The counted parts, each read by `read`; a missing one reads as an empty record.
template <class T, class Read>
std::vector<T> ReadParts(const base::Value& record, const char* count, const char* name,
                         Read read) {
  std::vector<T> parts;
  const int number = CountOf(record, count);
  parts.reserve(number);
  for (int i = 0; i < number; ++i) parts.push_back(read(record[fmt::format("{}{}", name, i)], i));
  return parts;
}

}  // namespace ai
