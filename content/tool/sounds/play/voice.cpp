#include "content/tool/sounds/play/voice.h"

#include <array>

#include "content/tool/sounds/play/filter.h"

namespace content::sounds {

namespace {

constexpr size_t kStep = 16;       // frames between two readings of envelopes and sweeps
constexpr float kSixty = 6.9078f;  // exp(-kSixty) is -60 dB
constexpr float kFadeOut =
    0.004f;  // seconds at the end of every layer, so that none ends in a click

float Fading(float seconds, float duration) {
  return std::exp(-kSixty * seconds / std::max(duration, 1e-4f));
}

float Frequency(float pitch) { return 440 * std::exp2((pitch - 69) / 12); }

float Duration(const Layer& layer, const Note& note) {
  const float untilSilent = layer.attack + layer.decay;
  if (layer.release <= 0) return untilSilent;
  const float untilReleased = note.length + layer.release;
  return layer.sustain > 0 ? untilReleased : std::min(untilSilent, untilReleased);
}

float Envelope(const Layer& layer, const Note& note, float time) {
  const float rise = time < layer.attack ? std::sin(kPi / 2 * time / layer.attack) : 1;
  const float body = layer.sustain +
                     (1 - layer.sustain) * Fading(std::max(0.0f, time - layer.attack), layer.decay);
  const bool released = layer.release > 0 && time > note.length;
  return rise * rise * body * (released ? Fading(time - note.length, layer.release) : 1);
}

// Rounds off the corner of a saw or square wave at its jump, which would otherwise whistle.
float JumpCorrection(float phase, float step) {
  if (phase < step) {
    const float t = phase / step;
    return t + t - t * t - 1;
  }
  if (phase > 1 - step) {
    const float t = (phase - 1) / step;
    return t * t + t + t + 1;
  }
  return 0;
}

// The raw wave of a layer, before envelope and filters.
class Wave {
 public:
  Wave(const Layer& layer, float hertz, uint32_t seed) : layer_(layer), random_(seed) {
    phase_ = layer.source == Layer::Source::kSine ? 0 : 0.5f + 0.45f * random_.Next();
    if (layer.source == Layer::Source::kPluck) Pluck(hertz);
  }

  float Next(float hertz, float fmDepth) {
    const float step = hertz / kSampleRate * (1 + wobble_);
    const float before = phase_;
    Advance(phase_, step);
    if (layer_.rough > 0 && phase_ < before) wobble_ = layer_.rough * random_.Next();
    switch (layer_.source) {
      case Layer::Source::kSine:
        Advance(fmPhase_, step * layer_.fmRatio);
        return std::sin(2 * kPi * phase_ + fmDepth * std::sin(2 * kPi * fmPhase_));
      case Layer::Source::kTriangle:
        return 1 - 4 * std::abs(phase_ - 0.5f);
      case Layer::Source::kSaw:
        return 2 * phase_ - 1 - JumpCorrection(phase_, step);
      case Layer::Source::kSquare: {
        float opposite = phase_;
        Advance(opposite, 0.5f);
        return (phase_ < 0.5f ? 1 : -1) + JumpCorrection(phase_, step) -
               JumpCorrection(opposite, step);
      }
      case Layer::Source::kPluck:
        return NextOfString();
      case Layer::Source::kMetal:
        return NextOfMetal(step);
      case Layer::Source::kNoise:
        return random_.Next();
    }
    return 0;
  }

 private:
  static void Advance(float& phase, float step) {
    phase += step;
    phase -= std::floor(phase);
  }

  // A string is a burst of noise that runs round a delay as long as one period and gets duller each
  // time.
  void Pluck(float hertz) {
    const float period = kSampleRate / hertz - 1;  // the smoothing below delays by one frame
    const auto whole = static_cast<size_t>(period - 0.3f);
    const float rest = period - static_cast<float>(whole);
    fraction_ = (1 - rest) / (1 + rest);
    loss_ = std::pow(10.0f, -3 / (hertz * layer_.ring));
    string_.resize(whole);
    Filter soft;
    soft.Tune(400 + 7000 * layer_.bright, 0.7f);
    float mean = 0;
    for (float& point : string_) {
      soft.Process(random_.Next());
      point = 1.6f * soft.low();
      mean += point / static_cast<float>(whole);
    }
    for (float& point : string_) point -= mean;
  }

  float NextOfString() {
    const float out = string_[at_];
    const float smoothing = 0.25f * (1 - layer_.bright);
    const float smooth = smoothing * (out + before_[1]) + (1 - 2 * smoothing) * before_[0];
    before_ = {out, before_[0]};
    const float tuned = fraction_ * (smooth - lastOut_) + lastIn_;
    lastIn_ = smooth;
    lastOut_ = tuned;
    string_[at_] = loss_ * tuned;
    at_ = (at_ + 1) % string_.size();
    return out;
  }

  // Six square waves that do not fit together: the ring of a cymbal.
  float NextOfMetal(float step) {
    constexpr std::array<float, 6> kRatios = {1, 1.342f, 1.2312f, 1.6532f, 1.9523f, 2.1523f};
    float sum = 0;
    for (size_t i = 0; i < kRatios.size(); ++i) {
      Advance(metal_[i], step * kRatios[i]);
      sum += metal_[i] < 0.5f ? 1.0f : -1.0f;
    }
    return sum / 4;
  }

  const Layer& layer_;
  Random random_;
  float phase_ = 0, fmPhase_ = 0;
  float wobble_ = 0;  // of this period
  std::array<float, 6> metal_{};
  Signal string_;
  size_t at_ = 0;
  float loss_ = 1, fraction_ = 0, lastIn_ = 0, lastOut_ = 0;
  std::array<float, 2> before_{};
};

// Throat and lips: what a voice, or breath alone, sounds like outside.
class Mouth {
 public:
  explicit Mouth(const Layer& layer) : notes_{layer.mouth1, layer.mouth2, layer.mouth3} {}

  void Tune(float sweep) {
    constexpr float kWidth = 130;  // hertz
    for (size_t i = 0; i < notes_.size(); ++i)
      filters_[i].Tune(notes_[i] * sweep, notes_[i] / kWidth);
  }
  float Process(float sample) {
    constexpr std::array<float, 3> kGains = {1, 0.56f, 0.3f};
    float sum = 0;
    for (size_t i = 0; i < notes_.size(); ++i) {
      filters_[i].Process(sample);
      sum += kGains[i] * filters_[i].band();
    }
    return sum;
  }

 private:
  std::array<float, 3> notes_;
  std::array<Filter, 3> filters_;
};

Signal PlayLayer(const Layer& layer, const Note& note, float detune, uint32_t seed) {
  const float pitch = note.pitch + detune / 100;
  const float hertz = layer.hertz > 0 ? layer.hertz : Frequency(pitch) * layer.tune;
  const float duration = Duration(layer, note);
  const float brightness = 0.6f + 0.5f * note.force;
  const float driven = 1 + layer.drive;

  Signal out(Frames(duration));
  Wave wave(layer, hertz, seed);
  Filter low, band, high;
  high.Tune(layer.high, 0.7f);
  Mouth mouth(layer);

  float loudness = 0;
  for (size_t start = 0; start < out.size(); start += kStep) {
    const float time = static_cast<float>(start) / kSampleRate;
    const float nextTime = time + static_cast<float>(kStep) / kSampleRate;

    const float vibrato = layer.vibrato *
                          std::min(1.0f, time / std::max(layer.vibratoWait, 0.01f)) *
                          std::sin(2 * kPi * layer.vibratoRate * time);
    const float bend = layer.slideFrom * Fading(time, 1.5f * layer.slideTime) + vibrato / 100;
    const float bentHertz = hertz * std::exp2(bend / 12);
    const float fmDepth = layer.fmDepth * brightness * Fading(time, layer.fmDecay);
    const float sweep =
        std::pow(layer.sweepFrom, Fading(time, 1.5f * layer.sweepTime)) * brightness;
    if (layer.low > 0) low.Tune(layer.low * sweep, layer.lowQ);
    if (layer.band > 0) band.Tune(layer.band * sweep, layer.bandQ);
    if (layer.mouth1 > 0) mouth.Tune(sweep);

    const float tremolo =
        1 - layer.tremolo * (0.5f - 0.5f * std::cos(2 * kPi * layer.tremoloRate * nextTime));
    const float end = std::clamp((duration - nextTime) / kFadeOut, 0.0f, 1.0f);
    const float nextLoudness = Envelope(layer, note, nextTime) * tremolo * end;

    const size_t frames = std::min(kStep, out.size() - start);
    for (size_t i = 0; i < frames; ++i) {
      float sample = wave.Next(bentHertz, fmDepth);
      if (layer.drive > 0) sample = std::tanh(sample * driven) / std::sqrt(driven);
      if (layer.low > 0) {
        low.Process(sample);
        sample = low.low();
      }
      if (layer.band > 0) {
        band.Process(sample);
        sample = band.band();
      }
      if (layer.mouth1 > 0) sample = mouth.Process(sample);
      if (layer.high > 0) {
        high.Process(sample);
        sample = high.high();
      }
      const float along = static_cast<float>(i) / kStep;
      out[start + i] = sample * (loudness + (nextLoudness - loudness) * along);
    }
    loudness = nextLoudness;
  }
  return out;
}

void AddPanned(const Signal& sound, size_t at, float gain, float pan, Stereo& out) {
  if (out.frames() < at + sound.size()) {
    out.left.resize(at + sound.size());
    out.right.resize(at + sound.size());
  }
  const float angle = (std::clamp(pan, -1.0f, 1.0f) + 1) * kPi / 4;
  const float left = gain * std::cos(angle) * std::sqrt(2.0f),
              right = gain * std::sin(angle) * std::sqrt(2.0f);
  for (size_t i = 0; i < sound.size(); ++i) {
    out.left[at + i] += left * sound[i];
    out.right[at + i] += right * sound[i];
  }
}

}  // namespace

Stereo PlayNote(const Instrument& instrument, const Note& note) {
  Stereo out;
  uint32_t seed = note.seed * 97;
  for (const auto& layer : instrument.layers) {
    const float gain = Gain(layer.level) * note.force * note.force;
    const size_t at = Frames(layer.wait);
    if (layer.spread <= 0) {
      AddPanned(PlayLayer(layer, note, 0, ++seed), at, gain, layer.pan, out);
      continue;
    }
    for (const float side : {-1.0f, 0.0f, 1.0f}) {
      AddPanned(PlayLayer(layer, note, side * layer.spread, ++seed), at, gain * 0.6f,
                layer.pan + 0.7f * side, out);
    }
  }
  return out;
}

}  // namespace content::sounds
