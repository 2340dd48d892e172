// playhead.h
// Where a play stands in its sound: the range, the passes, and where later passes begin. Whoever
// decodes ahead and whoever plays move heads of their own over the same way.
#pragma once

#include <algorithm>
#include <cstdint>

namespace platform::media {

struct Playhead {
  std::int64_t from = 0, to = 0;  // the range in frames
  std::int64_t loopFrom = 0;      // where later passes begin
  int passes = 1;                 // 0 = endless
  std::int64_t at = 0;            // the present frame
  int passed = 0;                 // passes that have ended

  bool ended() const { return passes > 0 && passed >= passes; }
  // Frames that follow each other from here.
  std::int64_t run() const { return ended() ? 0 : to - at; }
  // Within the run; at its end the next pass begins.
  void Move(std::int64_t frames) {
    at += frames;
    if (at < to) return;
    ++passed;
    if (!ended()) at = loopFrom;
  }
  // Frames of all passes; 0 when endless.
  std::int64_t total() const {
    return passes == 0 ? 0 : to - from + (passes - 1) * (to - loopFrom);
  }
};

}  // namespace platform::media
