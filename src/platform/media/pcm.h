// pcm.h
// Sound as the mixer works with it: stereo, 44,100 pairs of samples ("frames") a second.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace platform::media {

inline constexpr int kFrameRate = 44'100;

inline std::int64_t FramesOf(double ms) {
  return static_cast<std::int64_t>(ms * kFrameRate / 1000 + 0.5);
}
inline double MsOf(std::int64_t frames) { return static_cast<double>(frames) * 1000 / kFrameRate; }

struct Pcm {
  std::vector<std::int16_t> samples;  // left, right, left, …
  std::int64_t frames() const { return static_cast<std::int64_t>(samples.size() / 2); }
};

// A sound file's bytes, shared between threads and never changed.
using SoundBytes = std::shared_ptr<const std::vector<std::uint8_t>>;

}  // namespace platform::media
