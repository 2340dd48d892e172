#include "content/tool/sounds/sound_file.h"

#include <sndfile.hh>
#include <stdexcept>

namespace content::sounds {

namespace {

constexpr double kMonoRate = 96, kStereoRate = 128;  // kbit/s
constexpr double kSlowestRate = 32,
                 kFastestRate = 320;   // the ends of the library's scale from 1 to 0
constexpr float kEncoderGain = 0.95f;  // the encoder turns everything down by this

}  // namespace

void WriteSound(const std::filesystem::path& path, const Stereo& sound, int channels) {
  SndfileHandle file(path.string(), SFM_WRITE, SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III, channels,
                     kSampleRate);
  if (file.error())
    throw std::runtime_error("cannot write " + path.string() + ": " + file.strError());

  int mode = SF_BITRATE_MODE_CONSTANT;
  double compression =
      (kFastestRate - (channels == 1 ? kMonoRate : kStereoRate)) / (kFastestRate - kSlowestRate);
  file.command(SFC_SET_BITRATE_MODE, &mode, sizeof mode);
  file.command(SFC_SET_COMPRESSION_LEVEL, &compression, sizeof compression);

  Signal samples;
  samples.reserve(sound.frames() * channels);
  for (size_t i = 0; i < sound.frames(); ++i) {
    if (channels == 1) {
      samples.push_back((sound.left[i] + sound.right[i]) / 2 / kEncoderGain);
    } else {
      samples.insert(samples.end(), {sound.left[i] / kEncoderGain, sound.right[i] / kEncoderGain});
    }
  }
  const auto written = file.writef(samples.data(), static_cast<sf_count_t>(sound.frames()));
  if (written != static_cast<sf_count_t>(sound.frames()))
    throw std::runtime_error("cannot write " + path.string());
}

Stereo ReadSound(const std::filesystem::path& path) {
  SndfileHandle file(path.string());
  if (file.error())
    throw std::runtime_error("cannot read " + path.string() + ": " + file.strError());
  const auto channels = static_cast<size_t>(file.channels());
  Signal samples(static_cast<size_t>(file.frames()) * channels);
  samples.resize(static_cast<size_t>(file.readf(samples.data(), file.frames())) * channels);

  Stereo sound(samples.size() / channels);
  for (size_t i = 0; i < sound.frames(); ++i) {
    sound.left[i] = samples[i * channels];
    sound.right[i] = samples[i * channels + channels - 1];
  }
  return sound;
}

}  // namespace content::sounds
