// filter.h
// One filter with three outputs: what lies below, around and above its corner frequency.
#pragma once

#include "content/tool/sounds/play/signal.h"

namespace content::sounds {

class Filter {
 public:
  // `hz` is the corner; `q` 0.7 is neutral, higher values ring.
  void Tune(float hz, float q) {
    const float g = std::tan(kPi * std::clamp(hz, 10.0f, 0.45f * kSampleRate) / kSampleRate);
    damping_ = 1 / std::max(q, 0.3f);
    a1_ = 1 / (1 + g * (g + damping_));
    a2_ = g * a1_;
    a3_ = g * a2_;
  }

  void Process(float input) {
    const float v3 = input - second_;
    band_ = a1_ * first_ + a2_ * v3;
    low_ = second_ + a2_ * first_ + a3_ * v3;
    high_ = input - damping_ * band_ - low_;
    first_ = 2 * band_ - first_;
    second_ = 2 * low_ - second_;
  }

  float low() const { return low_; }
  float band() const { return band_ * damping_; }  // as loud as the input at the corner
  float high() const { return high_; }

 private:
  float damping_ = 1, a1_ = 0, a2_ = 0, a3_ = 0;
  float first_ = 0, second_ = 0;
  float low_ = 0, band_ = 0, high_ = 0;
};

}  // namespace content::sounds
