// stream.h
// A long sound, decoded ahead of its play: the samples of all passes in one row. One thread fills
// it, another one reads.
#pragma once

#include <mutex>
#include <vector>

#include "platform/media/decoder.h"
#include "platform/media/playhead.h"

namespace platform::media {

class Stream {
 public:
  Stream(SoundBytes bytes, const Playhead& head) : bytes_(std::move(bytes)), head_(head) {}
  Stream(std::unique_ptr<Decoder> decoder, const Playhead& head)
      : head_(head), decoder_(std::move(decoder)) {}

  // Decodes until a second lies ready. False when there was nothing to do.
  bool Fill();
  // Fewer than `count` frames when no more lie ready.
  std::int64_t Read(std::int16_t* samples, std::int64_t count);

 private:
  static constexpr std::int64_t kAhead = kFrameRate;  // frames

  SoundBytes bytes_;
  Playhead head_;
  std::unique_ptr<Decoder> decoder_;
  std::int64_t decoderAt_ = 0;
  std::vector<std::int16_t> block_;

  std::mutex lock_;  // of what follows
  std::vector<std::int16_t> ring_ = std::vector<std::int16_t>(2 * kAhead);
  std::int64_t first_ = 0, count_ = 0;  // frames
};

}  // namespace platform::media
