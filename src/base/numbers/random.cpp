/*
 * Draws repeatable numbers from a 64-bit state by the SplitMix64 steps and makes fractions, whole
 * numbers and named branches of them.
 */
#include "base/numbers/random.h"

namespace base {

std::uint64_t Random::Next() {
  state_ += 0x9E3779B97F4A7C15;
  std::uint64_t z = state_;
  z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9;
  z = (z ^ (z >> 27)) * 0x94D049BB133111EB;
  return z ^ (z >> 31);
}

// 53 bits fit a double exactly, so the result is at least 0 and below 1.
double Random::next() { return static_cast<double>(Next() >> 11) * 0x1p-53; }

int Random::below(int n) { return n <= 0 ? 0 : static_cast<int>(next() * n); }

Random Random::Branch(std::string_view name) const {
  std::uint64_t hash = 0xCBF29CE484222325;  // FNV-1a
  for (const char letter : name) {
    hash = (hash ^ static_cast<unsigned char>(letter)) * 0x100000001B3;
  }
  // Starts from seed_, not state_, so numbers drawn earlier do not change the branch.
  return Random(Random(seed_ ^ hash).Next());
}

}  // namespace base
