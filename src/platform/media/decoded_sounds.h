// decoded_sounds.h
// The short sounds that are decoded. Beyond 32 MiB those that were not played for the longest time
// give their samples back; the next play decodes them again.
#pragma once

#include <deque>

#include "base/life/ref.h"

namespace platform::media {

class Sound;

class DecodedSounds {
 public:
  static constexpr std::size_t kMostBytes = 32 << 20;

  // The sound has just been decoded or played.
  void Keep(Sound& sound);

 private:
  std::deque<base::Weak<Sound>> recent_;  // the latest first
};

}  // namespace platform::media
