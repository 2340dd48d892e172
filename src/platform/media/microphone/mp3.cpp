#include "platform/media/microphone/mp3.h"

#include <sndfile.h>

#include <algorithm>

#include "platform/media/pcm.h"

namespace platform::media {
namespace {

// Where the library writes to: it goes back to complete the head.
struct Target {
  std::vector<std::uint8_t> bytes;
  sf_count_t at = 0;

  static Target& Of(void* user) { return *static_cast<Target*>(user); }
  static sf_count_t Length(void* user) { return static_cast<sf_count_t>(Of(user).bytes.size()); }
  static sf_count_t Tell(void* user) { return Of(user).at; }
  static sf_count_t Seek(sf_count_t offset, int from, void* user) {
    const sf_count_t start = from == SEEK_SET ? 0 : from == SEEK_CUR ? Of(user).at : Length(user);
    return Of(user).at = std::clamp<sf_count_t>(start + offset, 0, Length(user));
  }
  static sf_count_t Read(void* into, sf_count_t count, void* user) {
    Target& target = Of(user);
    count = std::min(count, Length(user) - target.at);
    std::copy_n(target.bytes.begin() + target.at, count, static_cast<std::uint8_t*>(into));
    target.at += count;
    return count;
  }
  static sf_count_t Write(const void* from, sf_count_t count, void* user) {
    Target& target = Of(user);
    target.bytes.resize(std::max(target.bytes.size(), std::size_t(target.at + count)));
    std::copy_n(static_cast<const std::uint8_t*>(from), count, target.bytes.begin() + target.at);
    target.at += count;
    return count;
  }
};

}  // namespace

base::Ref<base::Bytes> EncodeMp3(std::span<const std::int16_t> samples) {
  constexpr double kRate = 64, kSlowest = 32, kFastest = 320;  // kbit/s; the last two are 1 and 0
  static SF_VIRTUAL_IO io = {Target::Length, Target::Seek, Target::Read, Target::Write,
                             Target::Tell};
  Target target;
  SF_INFO info = {};
  info.samplerate = kFrameRate;
  info.channels = 1;
  info.format = SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III;
  SNDFILE* file = sf_open_virtual(&io, SFM_WRITE, &info, &target);
  if (!file) return nullptr;
  int mode = SF_BITRATE_MODE_CONSTANT;
  double compression = (kFastest - kRate) / (kFastest - kSlowest);
  sf_command(file, SFC_SET_BITRATE_MODE, &mode, sizeof mode);
  sf_command(file, SFC_SET_COMPRESSION_LEVEL, &compression, sizeof compression);
  const auto count = static_cast<sf_count_t>(samples.size());
  const bool written = sf_write_short(file, samples.data(), count) == count;
  return sf_close(file) == 0 && written ? base::MakeRef<base::Bytes>(std::move(target.bytes))
                                        : nullptr;
}

}  // namespace platform::media
