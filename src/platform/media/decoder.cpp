#include "platform/media/decoder.h"

#include <sndfile.h>

#include <algorithm>
#include <cmath>
#include <numbers>

namespace platform::media {
namespace {

// Files may hold what is no number.
std::int16_t Whole(float sample) {
  if (std::isnan(sample)) return 0;
  return static_cast<std::int16_t>(std::clamp(std::round(sample), -32768.0f, 32767.0f));
}

class FileDecoder : public Decoder {
 public:
  explicit FileDecoder(const SoundBytes& bytes) : bytes_(bytes) {
    static SF_VIRTUAL_IO io = {Length, Move, ReadBytes, nullptr, Tell};
    file_.reset(sf_open_virtual(&io, SFM_READ, &info_, this));
    // Some files tell their length at their end, which may be cut off.
    constexpr sf_count_t kMostInAByte = 1000;  // frames; silence takes little room
    if (file_ && info_.frames / kMostInAByte > Length(this)) info_.frames = CountFrames();
  }

  bool good() const {
    constexpr int kSlowest = 1000, kFastest = 768'000;  // frames a second
    return file_ && info_.frames > 0 && info_.channels > 0 && info_.samplerate >= kSlowest &&
           info_.samplerate <= kFastest;
  }

  std::int64_t frames() const override { return info_.frames; }
  int rate() const { return info_.samplerate; }
  void Seek(std::int64_t frame) override { sf_seek(file_.get(), frame, SEEK_SET); }

  // One channel becomes two, more than two lose the others.
  std::int64_t Read(std::int16_t* samples, std::int64_t count) override {
    const int channels = info_.channels;
    raw_.resize(static_cast<std::size_t>(count * channels));
    const std::int64_t got =
        std::max<std::int64_t>(sf_readf_float(file_.get(), raw_.data(), count), 0);
    for (std::int64_t i = 0; i < got; ++i) {
      const float* const frame = &raw_[i * channels];
      samples[2 * i] = Whole(frame[0] * kFull);
      samples[2 * i + 1] = Whole(frame[channels > 1 ? 1 : 0] * kFull);
    }
    return got;
  }

 private:
  sf_count_t CountFrames() {
    constexpr std::int64_t kBlock = 4096;
    std::vector<std::int16_t> block(2 * kBlock);
    std::int64_t frames = 0;
    while (const std::int64_t got = Read(block.data(), kBlock)) frames += got;
    Seek(0);
    return frames;
  }

  static FileDecoder& self(void* user) { return *static_cast<FileDecoder*>(user); }
  static sf_count_t Length(void* user) {
    return static_cast<sf_count_t>(self(user).bytes_->size());
  }
  static sf_count_t Tell(void* user) { return self(user).at_; }
  static sf_count_t Move(sf_count_t offset, int from, void* user) {
    const sf_count_t start = from == SEEK_SET   ? 0
                             : from == SEEK_CUR ? self(user).at_
                                                : Length(user);
    return self(user).at_ = std::clamp<sf_count_t>(start + offset, 0, Length(user));
  }
  static sf_count_t ReadBytes(void* target, sf_count_t count, void* user) {
    FileDecoder& file = self(user);
    const sf_count_t got = std::min(count, Length(user) - file.at_);
    std::copy_n(file.bytes_->begin() + file.at_, got, static_cast<std::uint8_t*>(target));
    file.at_ += got;
    return got;
  }

  static constexpr float kFull = 32768;  // the loudest sample, which the library gives as 1
  struct Close {
    void operator()(SNDFILE* file) const { sf_close(file); }
  };

  SoundBytes bytes_;
  sf_count_t at_ = 0;
  SF_INFO info_ = {};
  std::unique_ptr<SNDFILE, Close> file_;
  std::vector<float> raw_;
};

// Brings a file of another rate to the mixer's. Each sample is the weighted sum of its neighbours
// in the file (a windowed sinc), which adds no tones that were not there.
class Resampler final : public Decoder {
 public:
  Resampler(std::unique_ptr<Decoder> file, int rate)
      : file_(std::move(file)), rate_(rate), weights_(Weights(rate)) {
    Seek(0);
  }

  std::int64_t frames() const override { return file_->frames() * kFrameRate / rate_; }
  void Seek(std::int64_t frame) override {
    at_ = frame;
    start_ = frame * rate_ / kFrameRate - kReach;
    window_.assign(static_cast<std::size_t>(2 * std::max<std::int64_t>(-start_, 0)), 0);
    file_->Seek(std::max<std::int64_t>(start_, 0));
  }
  std::int64_t Read(std::int16_t* samples, std::int64_t count) override {
    count = std::min(count, frames() - at_);
    for (std::int64_t i = 0; i < count; ++i, ++at_) {
      const std::int64_t place = at_ * rate_;
      const std::int64_t before = place / kFrameRate;
      const std::int64_t phase = place % kFrameRate * kPhases / kFrameRate;
      Cover(before + kReach);
      const std::int16_t* near =
          &window_[static_cast<std::size_t>(2 * (before - kReach + 1 - start_))];
      Sum(near, &weights_[static_cast<std::size_t>(phase * kTaps)], samples + 2 * i);
    }
    return count;
  }

 private:
  static constexpr std::int64_t kReach = 16;  // neighbours on either side
  static constexpr std::int64_t kTaps = 2 * kReach;
  static constexpr std::int64_t kPhases = 512;  // places between two frames of the file
  static constexpr std::int64_t kBlock = 4096;

  // Of all neighbours, for each phase.
  static std::vector<float> Weights(int rate) {
    const double pitch = 0.95 * std::min(1.0, static_cast<double>(kFrameRate) / rate);  // highest
    std::vector<float> weights;
    for (int phase = 0; phase < kPhases; ++phase) {
      for (int tap = 0; tap < kTaps; ++tap) {
        const double away = tap - kReach + 1 - static_cast<double>(phase) / kPhases;
        const double angle = std::numbers::pi * away * pitch;
        const double wave = away == 0 ? 1 : std::sin(angle) / angle;
        const double window = std::cos(std::numbers::pi / 2 * away / kReach);
        weights.push_back(static_cast<float>(pitch * wave * window * window));
      }
    }
    return weights;
  }

  static void Sum(const std::int16_t* near, const float* weights, std::int16_t* sample) {
    float left = 0, right = 0;
    for (int tap = 0; tap < kTaps; ++tap) {
      left += weights[tap] * near[2 * tap];
      right += weights[tap] * near[2 * tap + 1];
    }
    sample[0] = Whole(left);
    sample[1] = Whole(right);
  }

  // Reads on until the window holds the frame, and forgets what lies behind. Silence follows the
  // end of the file.
  void Cover(std::int64_t frame) {
    while (frame >= start_ + static_cast<std::int64_t>(window_.size() / 2)) {
      const std::size_t kept = std::min<std::size_t>(window_.size(), 2 * kTaps);
      start_ += static_cast<std::int64_t>((window_.size() - kept) / 2);
      window_.erase(window_.begin(), window_.end() - static_cast<std::ptrdiff_t>(kept));
      window_.resize(kept + 2 * kBlock);
      const std::int64_t got = file_->Read(window_.data() + kept, kBlock);
      std::fill(window_.begin() + static_cast<std::ptrdiff_t>(kept) + 2 * got, window_.end(), 0);
    }
  }

  std::unique_ptr<Decoder> file_;
  const std::int64_t rate_;
  const std::vector<float> weights_;
  std::int64_t at_ = 0;     // ours
  std::int64_t start_ = 0;  // the file's first frame in the window
  std::vector<std::int16_t> window_;
};

}  // namespace

std::unique_ptr<Decoder> Decoder::Open(const SoundBytes& bytes) {
  auto file = std::make_unique<FileDecoder>(bytes);
  if (!file->good()) return nullptr;
  const int rate = file->rate();
  if (rate == kFrameRate) return file;
  auto sound = std::make_unique<Resampler>(std::move(file), rate);
  return sound->frames() > 0 ? std::move(sound) : nullptr;  // too short for a single frame
}

}  // namespace platform::media
