// picture_rate.h
// How many pictures the last second showed, and the longest wait between two of them.
#pragma once

#include <algorithm>

namespace platform::draw3d {

class PictureRate {
 public:
  // A picture was drawn at this moment, in ms.
  void Add(double now) {
    if (now - start_ >= 1000) {
      perSecond = count_ * 1000 / (now - start_);
      longestMs = longest_;
      start_ = now;
      count_ = longest_ = 0;
    }
    ++count_;
    longest_ = std::max(longest_, now - last_);
    last_ = now;
  }

  double perSecond = 0;
  double longestMs = 0;

 private:
  double start_ = 0, last_ = 0;  // of the second that runs, of the last picture
  double count_ = 0, longest_ = 0;
};

}  // namespace platform::draw3d
