// track_sound.h
// The sound of a video, for the mixer. It keeps to the times that the file tells, so that it never
// drifts away from the pictures, and is only played forwards.
#pragma once

#include <atomic>
#include <limits>

#include "platform/media/decoder.h"

struct AVFrame;
struct SwrContext;

namespace platform::media {

class Track;

class TrackSound : public Decoder {
 public:
  // Frames; none until the file's end has been read.
  using End = std::shared_ptr<std::atomic<std::int64_t>>;
  static constexpr std::int64_t kNoEnd = std::numeric_limits<std::int64_t>::max() / 4;

  TrackSound(std::unique_ptr<Track> track, End end);
  ~TrackSound() override;

  // Files tell wrong lengths: behind its end it goes on in silence until it is stopped.
  std::int64_t frames() const override { return kNoEnd; }
  void Seek(std::int64_t) override {}
  std::int64_t Read(std::int16_t* samples, std::int64_t count) override;

 private:
  struct Form {
    int format = -1, channels = 0, rate = 0;
    bool operator==(const Form&) const = default;
  };
  bool Refill();
  void Convert(const AVFrame& frame);
  void Prepare(const AVFrame& frame);

  std::unique_ptr<Track> track_;
  End end_;
  SwrContext* resampler_ = nullptr;
  Form form_;                        // that the resampler takes
  std::vector<std::int16_t> block_;  // what comes next
  std::int64_t used_ = 0;            // frames of the block
  std::int64_t at_ = 0;              // where the block ends
};

}  // namespace platform::media
