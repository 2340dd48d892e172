// echo.h
// Repeats that jump from side to side, three quarters of a beat apart.
#pragma once

#include <array>

#include "content/tool/sounds/play/signal.h"

namespace content::sounds {

class Echo {
 public:
  explicit Echo(double beat) : line_(Frames(0.75 * beat)) {}

  void Process(float in, float& left, float& right) {
    auto& [nearSide, farSide] = line_[at_];
    left = nearSide;
    right = farSide;
    soft_ += 0.35f * (farSide - soft_);
    farSide = nearSide * 0.6f;
    nearSide = in + soft_ * 0.6f;
    at_ = (at_ + 1) % line_.size();
  }

 private:
  std::vector<std::array<float, 2>> line_;
  size_t at_ = 0;
  float soft_ = 0;
};

}  // namespace content::sounds
