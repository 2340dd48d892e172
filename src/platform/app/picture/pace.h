// pace.h
// When to draw, and which moment a picture shows. Pictures come at the display's rate, or at that
// rate divided by a whole number: at any other, all that moves would jerk.
#pragma once

#include <algorithm>
#include <cmath>

namespace platform::app {

class Pace {
 public:
  // Before each question for `next`. `pictureMs` lies between two pictures of the display, and so
  // long it is since anybody has wanted to see smooth motion. Whoever wants it again has it at
  // once.
  void Adapt(double pictureMs, double quietMs) {
    const double rate = 1000 / pictureMs;
    const double share =
        quietMs < kRestAfterMs ? std::ceil(rate / kMost) : std::round(rate / kRest);
    pictureMs_ = pictureMs;
    skipped_ = std::max(share, 1.0) - 1;
  }

  // When the next picture is due, in ms of the clock.
  double next() const { return soonest_ + skipped_ * pictureMs_; }

  // The shown moments keep the display's even steps, though the program wakes unevenly.
  double MomentAt(double now) {
    const double step = (skipped_ + 1) * pictureMs_;
    shown_ += step;
    const double late = now - shown_;
    shown_ = std::abs(late) > step ? now : shown_ + late * kCatchUp;
    return shown_;
  }
  // Where presenting waits for the display, drawing begins late enough that timers are served
  // meanwhile.
  void Presented(double now, bool waited) {
    soonest_ = waited ? now + std::max(pictureMs_ / 2, pictureMs_ - kDrawingMs)
                      : std::max(now, next() + pictureMs_);
  }

 private:
  // Pictures a second: nobody sees more than these, and these are enough for who only looks on.
  static constexpr double kMost = 90.5, kRest = 30;  // 90, and what is lost by rounding
  static constexpr double kRestAfterMs = 3000;
  static constexpr double kCatchUp = 0.05;
  static constexpr double kDrawingMs = 8;

  double pictureMs_ = 0;
  double skipped_ = 0;  // pictures of the display between two of ours
  double soonest_ = 0;  // when the next one would be due if none were skipped
  double shown_ = 0;
};

}  // namespace platform::app
