// signal.h
// What the whole synthesiser shares: the sample rate, sound in memory, decibels and chance.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <cstdint>
#include <vector>

namespace content::sounds {

constexpr int kSampleRate = 44100;
constexpr float kPi = 3.14159265f;

using Signal = std::vector<float>;

struct Stereo {
  Signal left;
  Signal right;

  explicit Stereo(size_t frames = 0) : left(frames), right(frames) {}
  size_t frames() const { return left.size(); }
};

inline size_t Frames(double seconds) {
  return static_cast<size_t>(std::lround(seconds * kSampleRate));
}
inline float Gain(float decibels) { return std::pow(10.0f, decibels / 20); }
inline float Decibels(float gain) { return 20 * std::log10(std::max(gain, 1e-9f)); }

// A small random source. The same seed gives the same sound in every build.
class Random {
 public:
  explicit Random(uint32_t seed) : state_(seed * 2654435761u + 1) {}

  // Evenly spread from -1 to 1.
  float Next() {
    state_ ^= state_ << 13;
    state_ ^= state_ >> 17;
    state_ ^= state_ << 5;
    return static_cast<float>(static_cast<int32_t>(state_)) / 2147483648.0f;
  }

 private:
  uint32_t state_;
};

}  // namespace content::sounds
