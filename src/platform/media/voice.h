// voice.h
// One play in the mixer: its samples with all changes of volume. Belongs to whoever holds the
// mixer's lock.
#pragma once

#include <memory>
#include <vector>

#include "platform/media/playhead.h"
#include "platform/media/stream.h"

namespace platform::media {

// A volume that changes in a straight line, one step a frame.
struct Ramp {
  double value = 1, target = 1, step = 0;

  void To(double newTarget, std::int64_t frames) {
    target = newTarget;
    step = frames > 0 ? (target - value) / static_cast<double>(frames) : 0;
    if (frames <= 0) value = target;
  }
  // Frames until the target is reached.
  std::int64_t left() const {
    return value == target ? 0 : static_cast<std::int64_t>(std::ceil((target - value) / step));
  }
  double Next() {
    const double now = value;
    if (value != target) {
      value += step;
      if (step == 0 || (step > 0) == (value >= target)) value = target;
    }
    return now;
  }
};

// Over the whole play, in frames.
struct Fades {
  std::int64_t in = 0, out = 0;
};

class Voice {
 public:
  static constexpr std::int64_t kSoft = kFrameRate / 200;  // 5 ms: no change of volume clicks

  // Either decoded samples or a stream.
  Voice(const Playhead& head, Fades fades, std::shared_ptr<const Pcm> pcm,
        std::shared_ptr<Stream> stream);

  void SetVolume(double volume, bool soft);
  void SetGroupVolume(double volume, bool soft);  // beside its own
  void FadeTo(double volume, std::int64_t frames, bool thenStop);
  void Pause(bool paused);
  void Stop();

  // Adds the next `count` frames to `mix`.
  void Mix(float* mix, std::int64_t count);

  const Playhead& head() const { return head_; }
  bool ended() const { return head_.ended() || (stopping_ && gate_.value == 0) || faded(); }
  bool stopped() const { return stopping_ || faded(); }  // not by coming to its end
  Stream* stream() const { return stream_.get(); }

 private:
  std::int64_t Read(std::int64_t count);
  double FadeAt(std::int64_t frame) const;
  bool faded() const { return stopsAfterFade_ && volume_.value == volume_.target; }

  Playhead head_;
  const Fades fades_;
  std::shared_ptr<const Pcm> pcm_;
  std::shared_ptr<Stream> stream_;
  std::vector<std::int16_t> block_;
  Ramp volume_, group_;
  Ramp gate_;  // closes softly for a pause or the end
  std::int64_t played_ = 0;
  bool paused_ = false, stopping_ = false, stopsAfterFade_ = false;
};

}  // namespace platform::media
