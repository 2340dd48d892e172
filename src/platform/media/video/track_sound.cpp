#include "platform/media/video/track_sound.h"

extern "C" {
#include <libavutil/channel_layout.h>
#include <libswresample/swresample.h>
}

#include <algorithm>

#include "platform/media/video/track.h"

namespace platform::media {

TrackSound::TrackSound(std::unique_ptr<Track> track, End end)
    : track_(std::move(track)), end_(std::move(end)) {}

TrackSound::~TrackSound() { swr_free(&resampler_); }

std::int64_t TrackSound::Read(std::int16_t* samples, std::int64_t count) {
  std::int64_t read = 0;
  while (read < count) {
    const std::int64_t left = static_cast<std::int64_t>(block_.size() / 2) - used_;
    if (left == 0) {
      if (!Refill()) break;
      continue;
    }
    const std::int64_t part = std::min(left, count - read);
    std::copy_n(block_.begin() + 2 * used_, 2 * part, samples + 2 * read);
    used_ += part;
    read += part;
  }
  return read;
}

bool TrackSound::Refill() {
  block_.clear();
  used_ = 0;
  const AVFrame* frame = track_->Next();
  if (frame) {
    Convert(*frame);
  } else {
    *end_ = std::min(end_->load(), at_);
  }
  return frame != nullptr;
}

void TrackSound::Prepare(const AVFrame& frame) {
  const Form form{frame.format, frame.ch_layout.nb_channels, frame.sample_rate};
  if (form == form_) return;
  form_ = form;
  swr_free(&resampler_);
  AVChannelLayout stereo = AV_CHANNEL_LAYOUT_STEREO, own = frame.ch_layout;
  swr_alloc_set_opts2(&resampler_, &stereo, AV_SAMPLE_FMT_S16, kFrameRate, &own,
                      AVSampleFormat(frame.format), frame.sample_rate, 0, nullptr);
  if (resampler_ && swr_init(resampler_) < 0) swr_free(&resampler_);
}

// A gap in the file becomes silence, what comes too late is cut off at its beginning.
void TrackSound::Convert(const AVFrame& frame) {
  constexpr std::int64_t kSlack = kFrameRate / 20, kLongestGap = 10 * kFrameRate;
  Prepare(frame);
  if (!resampler_) return;
  const std::int64_t late = at_ - FramesOf(track_->ms());
  const std::int64_t gap = late < -kSlack ? std::min(-late, kLongestGap) : 0;
  const int most = swr_get_out_samples(resampler_, frame.nb_samples);
  block_.assign(static_cast<std::size_t>(2 * (gap + std::max(most, 0))), 0);
  auto* into = reinterpret_cast<std::uint8_t*>(block_.data() + 2 * gap);
  const int made = swr_convert(resampler_, &into, most,
                               const_cast<const std::uint8_t**>(frame.extended_data),  // only read
                               frame.nb_samples);
  block_.resize(static_cast<std::size_t>(2 * (gap + std::max(made, 0))));
  if (late > kSlack) {
    const auto cut = std::min<std::size_t>(block_.size(), static_cast<std::size_t>(2 * late));
    block_.erase(block_.begin(), block_.begin() + static_cast<std::ptrdiff_t>(cut));
  }
  at_ += static_cast<std::int64_t>(block_.size() / 2);
}

}  // namespace platform::media
