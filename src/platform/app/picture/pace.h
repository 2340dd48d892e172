// pace.h
// When to draw, and which moment a picture shows. Pictures come at the display's rate, or at that
// rate divided by a whole number: at any other, all that moves would jerk.
#pragma once

#include <algorithm>
#include <cmath>

namespace platform::app {

class Pace {
 public:
  // Call it before each `next`. `pictureMs`: between two pictures of the display. `quietMs`: since
  // somebody last wanted to see smooth motion; whoever wants it again has it at once.
  void Adapt(double pictureMs, double quietMs) {
    const double rate = 1000 / pictureMs;
    const double share =
        quietMs < kRestAfterMs ? std::ceil(rate / kMost) : std::round(rate / kRest);
    pictureMs_ = pictureMs;
    share_ = std::max(share, 1.0);
  }

  // When the next picture is due, in ms of the clock.
  double next() const { return last_ + stepMs(); }

  // The shown moments keep the display's even steps, though the program wakes unevenly.
  double MomentAt(double now) {
    shown_ += stepMs();
    const double late = now - shown_;
    shown_ = std::abs(late) > stepMs() ? now : shown_ + late * kCatchUp;
    return shown_;
  }
  // Where presenting waits for the display, drawing begins late enough that timers are served
  // meanwhile. It waits only for who draws as often as the display: else the clock alone keeps the
  // steps even.
  void Presented(double now, bool waits) {
    last_ = waits && share_ == 1 ? now - std::min(pictureMs_ / 2, kDrawingMs)
                                 : std::max(next(), now - stepMs());
  }

 private:
  // Pictures a second: nobody sees more than these, and these are enough for who only looks on.
  static constexpr double kMost = 100.5, kRest = 30;  // 100, and what is lost by rounding
  static constexpr double kRestAfterMs = 3000;
  static constexpr double kCatchUp = 0.05;
  static constexpr double kDrawingMs = 8;

  double stepMs() const { return share_ * pictureMs_; }

  double pictureMs_ = 0;
  double share_ = 1;  // of so many pictures of the display one is ours
  double last_ = 0;   // when it was due
  double shown_ = 0;
};

}  // namespace platform::app
