// limiter.h
// Holds the mix within what a device can play: many loud sounds together grow quieter instead of
// distorted. The gain falls at once and comes back in about a second, too slowly to be heard.
#pragma once

#include <algorithm>
#include <cmath>
#include <span>

#include "platform/media/pcm.h"

namespace platform::media {

class Limiter {
 public:
  void Run(std::span<float> samples) {
    for (std::size_t i = 0; i < samples.size(); i += 2) {
      const float loudest = std::max(std::abs(samples[i]), std::abs(samples[i + 1]));
      gain_ = std::min(gain_ * kRecovery, 1 / std::max(loudest, 1.0f));
      samples[i] *= gain_;
      samples[i + 1] *= gain_;
    }
  }

 private:
  static constexpr float kRecovery = 1 + 2.0f / kFrameRate;  // a frame

  float gain_ = 1;
};

}  // namespace platform::media
