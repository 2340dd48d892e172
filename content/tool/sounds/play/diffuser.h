// diffuser.h
// Smears a sound over a few milliseconds without changing its colour, so that a room does not
// rattle.
#pragma once

#include "content/tool/sounds/play/signal.h"

namespace content::sounds {

class Diffuser {
 public:
  explicit Diffuser(size_t frames) : line_(frames) {}

  float Process(float in) {
    float& held = line_[at_];
    const float out = held - kShare * in;
    held = in + kShare * out;
    at_ = (at_ + 1) % line_.size();
    return out;
  }

 private:
  static constexpr float kShare = 0.62f;

  Signal line_;
  size_t at_ = 0;
};

}  // namespace content::sounds
