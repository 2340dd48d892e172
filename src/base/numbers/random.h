// random.h
// The one source of chance, seeded from the clock or by a test: the same seed gives the same run.
// Keys and passwords come from the secret store, not from here.
#pragma once

#include <cstdint>
#include <string_view>

namespace base {

class Random {
 public:
  explicit Random(std::uint64_t seed) : seed_(seed), state_(seed) {}

  // In [0, 1).
  double next();
  // A whole number from 0 to n - 1; 0 for n <= 0.
  int below(int n);
  // A source of its own, so that draws in one place never change another. The same name gives the
  // same branch.
  Random Branch(std::string_view name) const;

 private:
  std::uint64_t Next();

  std::uint64_t seed_;
  std::uint64_t state_;
};

}  // namespace base
