// picture_rate.h
// How many pictures the last second showed, and the longest wait between two of them.
#pragma once

#include <algorithm>
#include <utility>

namespace platform::draw3d {

class PictureRate {
 public:
  // A picture was drawn at this moment, in ms.
  void Add(double now) {
    const double wait = now - std::exchange(last_, now);
    if (start_ < 0) {
      start_ = now;
      return;
    }
    ++count_;
    longest_ = std::max(longest_, wait);
    if (now - start_ < 1000) return;
    perSecond = count_ * 1000 / (now - start_);
    longestMs = longest_;
    start_ = now;
    count_ = longest_ = 0;
  }

  double perSecond = 0;
  double longestMs = 0;

 private:
  double start_ = -1, last_ = 0;  // of the second that runs, of the last picture
  double count_ = 0, longest_ = 0;
};

}  // namespace platform::draw3d
