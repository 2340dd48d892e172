// microphone.h
// What the device hears: one channel of 16 bits, 44,100 samples a second. It is open only from
// `Start` to `Stop`. Tests and the showroom bring a sound in its place.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace platform::media {

class Microphone {
 public:
  static constexpr double kLongestMs = 60'000;

  virtual ~Microphone() = default;
  virtual bool present() const = 0;
  // False when it cannot be opened.
  virtual bool Start() = 0;
  // What was heard since the start, at most the first minute of it.
  virtual std::vector<std::int16_t> Stop() = 0;
};

std::unique_ptr<Microphone> MicrophoneOfDevice();

}  // namespace platform::media
