#include "platform/media/decoder.h"

#include <sndfile.h>

#include <algorithm>
#include <cstring>

namespace platform::media {
namespace {

class FileDecoder : public Decoder {
 public:
  explicit FileDecoder(const SoundBytes& bytes) : bytes_(bytes) {
    static SF_VIRTUAL_IO io = {Length, Move, ReadBytes, nullptr, Tell};
    file_.reset(sf_open_virtual(&io, SFM_READ, &info_, this));
  }

  bool good() const {
    return file_ && info_.frames > 0 && info_.channels > 0 && info_.samplerate >= 1000;
  }

  std::int64_t frames() const override { return info_.frames; }
  int rate() const { return info_.samplerate; }
  void Seek(std::int64_t frame) override { sf_seek(file_.get(), frame, SEEK_SET); }

  // One channel becomes two, more than two lose the others.
  std::int64_t Read(std::int16_t* samples, std::int64_t count) override {
    const int channels = info_.channels;
    raw_.resize(static_cast<std::size_t>(count * channels));
    const std::int64_t got =
        std::max<std::int64_t>(sf_readf_short(file_.get(), raw_.data(), count), 0);
    for (std::int64_t i = 0; i < got; ++i) {
      samples[2 * i] = raw_[i * channels];
      samples[2 * i + 1] = raw_[i * channels + (channels > 1 ? 1 : 0)];
    }
    return got;
  }

 private:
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

  struct Close {
    void operator()(SNDFILE* file) const { sf_close(file); }
  };

  SoundBytes bytes_;
  sf_count_t at_ = 0;
  SF_INFO info_ = {};
  std::unique_ptr<SNDFILE, Close> file_;
  std::vector<std::int16_t> raw_;
};

// Brings a file of another rate to the mixer's: a smooth curve through the samples.
class Resampler : public Decoder {
 public:
  Resampler(std::unique_ptr<Decoder> file, int rate)
      : file_(std::move(file)), ratio_(static_cast<double>(rate) / kFrameRate) {}

  std::int64_t frames() const override {
    return static_cast<std::int64_t>(static_cast<double>(file_->frames()) / ratio_);
  }
  void Seek(std::int64_t frame) override {
    at_ = frame;
    start_ = std::max<std::int64_t>(
        static_cast<std::int64_t>(static_cast<double>(frame) * ratio_) - 1, 0);
    file_->Seek(start_);
    window_.clear();
  }
  std::int64_t Read(std::int16_t* samples, std::int64_t count) override {
    count = std::min(count, frames() - at_);
    for (std::int64_t i = 0; i < count; ++i, ++at_) {
      const double place = static_cast<double>(at_) * ratio_;
      const auto before = static_cast<std::int64_t>(place);
      Cover(before + 2);
      for (int side = 0; side < 2; ++side) {
        samples[2 * i + side] = Between(before, place - static_cast<double>(before), side);
      }
    }
    return count;
  }

 private:
  static constexpr std::int64_t kBlock = 4096;

  // Reads on until the window holds the frame, and forgets what lies behind.
  void Cover(std::int64_t frame) {
    while (frame >= start_ + static_cast<std::int64_t>(window_.size() / 2)) {
      const std::size_t kept = std::min<std::size_t>(window_.size(), 8);
      start_ += static_cast<std::int64_t>((window_.size() - kept) / 2);
      window_.erase(window_.begin(), window_.end() - static_cast<std::ptrdiff_t>(kept));
      window_.resize(kept + 2 * kBlock);
      const std::int64_t got = file_->Read(window_.data() + kept, kBlock);
      const std::size_t end = kept + static_cast<std::size_t>(2 * got);
      for (std::size_t i = end; i >= 2 && i < window_.size(); ++i) window_[i] = window_[i - 2];
    }
  }
  double At(std::int64_t frame, int side) const {
    return window_[static_cast<std::size_t>(2 * std::max<std::int64_t>(frame - start_, 0) + side)];
  }
  std::int16_t Between(std::int64_t frame, double part, int side) const {
    const double a = At(frame - 1, side), b = At(frame, side), c = At(frame + 1, side),
                 d = At(frame + 2, side);
    const double curve =
        b + part / 2 * (c - a + part * (2 * a - 5 * b + 4 * c - d + part * (3 * (b - c) + d - a)));
    return static_cast<std::int16_t>(std::clamp(std::round(curve), -32768.0, 32767.0));
  }

  std::unique_ptr<Decoder> file_;
  double ratio_;            // file frames for one of ours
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
  return std::make_unique<Resampler>(std::move(file), rate);
}

}  // namespace platform::media
