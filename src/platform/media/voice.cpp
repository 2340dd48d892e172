#include "platform/media/voice.h"

namespace platform::media {

Voice::Voice(const Playhead& head, Fades fades, std::shared_ptr<const Pcm> pcm,
             std::shared_ptr<Stream> stream)
    : head_(head), fades_(fades), pcm_(std::move(pcm)), stream_(std::move(stream)) {
  if (head.at == 0) return;
  gate_.value = 0;  // in the middle of a sound the first sample may be loud
  gate_.To(1, kSoft);
}

void Voice::SetVolume(double volume, bool soft) {
  stopsAfterFade_ = false;
  volume_.To(volume, soft ? kSoft : 0);
}

void Voice::SetGroupVolume(double volume, bool soft) { group_.To(volume, soft ? kSoft : 0); }

void Voice::FadeTo(double volume, std::int64_t frames, bool thenStop) {
  if (paused_ && thenStop) return Stop();  // nobody would hear the fade
  volume_.To(volume, std::max(frames, kSoft));
  stopsAfterFade_ = thenStop;
}

void Voice::Pause(bool paused) {
  if (stopping_) return;
  paused_ = paused;
  gate_.To(paused ? 0 : 1, kSoft);
}

void Voice::Stop() {
  stopping_ = true;
  gate_.To(0, kSoft);  // behind a pause it is closed already
}

double Voice::FadeAt(std::int64_t frame) const {
  if (frame < fades_.in) return static_cast<double>(frame) / static_cast<double>(fades_.in);
  const std::int64_t total = head_.total();
  if (fades_.out == 0 || total == 0 || frame <= total - fades_.out) return 1;
  return static_cast<double>(total - frame) / static_cast<double>(fades_.out);
}

// Up to `count` frames that follow each other, into the block.
std::int64_t Voice::Read(std::int64_t count) {
  count = std::min(count, head_.run());
  block_.resize(static_cast<std::size_t>(2 * count));
  if (stream_) return stream_->Read(block_.data(), count);
  std::copy_n(pcm_->samples.begin() + 2 * head_.at, 2 * count, block_.begin());
  return count;
}

void Voice::Mix(float* mix, std::int64_t count) {
  while (count > 0 && !ended() && !(paused_ && gate_.value == 0)) {
    // A closing gate ends the piece: nothing is played behind it.
    const std::int64_t got = Read(gate_.target == 0 ? std::min(count, gate_.left()) : count);
    if (got == 0) return;  // the stream has fallen behind: the play waits for it
    for (std::int64_t i = 0; i < got; ++i) {
      const auto gain = static_cast<float>(volume_.Next() * group_.Next() * gate_.Next() *
                                           FadeAt(played_ + i) / 32768);
      mix[2 * i] += gain * static_cast<float>(block_[2 * i]);
      mix[2 * i + 1] += gain * static_cast<float>(block_[2 * i + 1]);
    }
    played_ += got;
    head_.Move(got);
    mix += 2 * got;
    count -= got;
  }
}

}  // namespace platform::media
