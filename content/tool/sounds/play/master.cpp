#include "content/tool/sounds/play/master.h"

#include "content/tool/sounds/play/filter.h"

namespace content::sounds {

namespace {

constexpr double kShortSound = 3;     // seconds; anything shorter counts by its loudest moment
constexpr float kKnee = 0.5f;         // where the soft saturation begins
constexpr double kLookAhead = 0.004;  // seconds the limiter sees a peak coming
constexpr double kRecovery = 0.12;    // seconds until it has let go

// Weighted like the ear: low notes count less, those above 1.5 kHz more.
Signal Weighted(const Signal& channel) {
  Filter rumble, shelf;
  rumble.Tune(38.1f, 0.5f);
  shelf.Tune(1890, 0.707f);
  Signal out(channel.size());
  for (size_t i = 0; i < channel.size(); ++i) {
    rumble.Process(channel[i]);
    shelf.Process(rumble.high());
    out[i] = shelf.low() + 1.259f * shelf.band() + 1.585f * shelf.high();
  }
  return out;
}

// Mean power of every window, a quarter of a window apart.
std::vector<double> Powers(const Stereo& sound, double window) {
  const auto left = Weighted(sound.left), right = Weighted(sound.right);
  const size_t frames = Frames(window), step = frames / 4;
  std::vector<double> powers;
  for (size_t start = 0; start == 0 || start + frames <= left.size(); start += step) {
    double sum = 0;
    for (size_t i = start; i < std::min(start + frames, left.size()); ++i)
      sum += left[i] * left[i] + right[i] * right[i];
    powers.push_back(sum / static_cast<double>(frames));
  }
  return powers;
}

float Lufs(double power) { return -0.691f + 10 * std::log10(static_cast<float>(power) + 1e-12f); }

float MeanAbove(const std::vector<double>& powers, float gate) {
  double sum = 0;
  int count = 0;
  for (const double power : powers) {
    if (Lufs(power) < gate) continue;
    sum += power;
    ++count;
  }
  return count ? Lufs(sum / count) : gate;
}

// Rounds off the highest peaks, as tape does: unchanged up to the knee, never above 1.
void Soften(Stereo& sound) {
  for (auto* channel : {&sound.left, &sound.right}) {
    for (float& sample : *channel) {
      const float above = std::abs(sample) - kKnee;
      if (above > 0)
        sample = std::copysign(kKnee + (1 - kKnee) * std::tanh(above / (1 - kKnee)), sample);
    }
  }
}

// Turns down just before a peak and slowly up again. A loop is run through twice, so that its start
// fits its end.
void Limit(Stereo& sound, bool loops) {
  const size_t frames = sound.frames(), ahead = Frames(kLookAhead);
  const float ceiling = Gain(kCeiling);
  const float recovery = 1 - std::exp(-1 / static_cast<float>(kRecovery * kSampleRate));

  Signal wanted(frames, 1);
  for (size_t i = 0; i < frames; ++i) {
    const float peak = std::max(std::abs(sound.left[i]), std::abs(sound.right[i]));
    if (peak <= ceiling) continue;
    for (size_t back = 0; back <= ahead; ++back) {
      if (back > i && !loops) break;
      float& gain = wanted[(i + frames - back) % frames];
      gain = std::min(gain, ceiling / peak);
    }
  }

  Signal gains(frames, 1);
  float held = 1, smooth = 1;
  const float approach = 1 - std::exp(-5 / static_cast<float>(ahead));
  for (size_t i = 0; i < frames * (loops ? 2 : 1); ++i) {
    held = std::min(wanted[i % frames], held + recovery * (1 - held));
    smooth += approach * (held - smooth);
    gains[i % frames] = smooth;
  }
  for (size_t i = 0; i < frames; ++i) {
    sound.left[i] = std::clamp(sound.left[i] * gains[i], -ceiling, ceiling);
    sound.right[i] = std::clamp(sound.right[i] * gains[i], -ceiling, ceiling);
  }
}

}  // namespace

float Loudness(const Stereo& sound, double window) {
  if (sound.frames() < Frames(kShortSound)) {
    const auto powers = Powers(sound, std::min(window, 0.1));
    return Lufs(*std::max_element(powers.begin(), powers.end()));
  }
  const auto powers = Powers(sound, window);
  return MeanAbove(powers, MeanAbove(powers, -70) - 10);
}

void Master(Stereo& sound, float loudness, bool loops) {
  // Saturation and limiter take a little loudness away; the next rounds give it back.
  const Stereo original = sound;
  float gain = loudness - Loudness(sound);
  for (int round = 0; round < 3; ++round) {
    sound = original;
    for (auto* channel : {&sound.left, &sound.right}) {
      for (float& sample : *channel) sample *= Gain(gain);
    }
    Soften(sound);
    Limit(sound, loops);
    gain += loudness - Loudness(sound);
  }
}

}  // namespace content::sounds
