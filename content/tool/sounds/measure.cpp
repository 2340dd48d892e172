#include "content/tool/sounds/measure.h"

#include "content/tool/sounds/play/filter.h"
#include "content/tool/sounds/play/master.h"

namespace content::sounds {

namespace {

constexpr float kCorners[] = {120, 500, 2000, 5000};

float PowerBetween(const Signal& signal, float from, float to) {
  Filter high[2], low[2];
  for (auto& filter : high) filter.Tune(from, 0.7f);
  for (auto& filter : low) filter.Tune(to, 0.7f);
  double power = 0;
  for (const float sample : signal) {
    float value = sample;
    for (auto& filter : high) {
      if (from <= 0) break;
      filter.Process(value);
      value = filter.high();
    }
    for (auto& filter : low) {
      if (to <= 0) break;
      filter.Process(value);
      value = filter.low();
    }
    power += value * value;
  }
  return static_cast<float>(power);
}

float EdgeOf(const Signal& signal, bool loops) {
  return loops ? std::abs(signal.front() - signal.back())
               : std::max(std::abs(signal.front()), std::abs(signal.back()));
}

}  // namespace

Measure MeasureSound(const Stereo& sound, bool loops) {
  Measure measure;
  measure.seconds = static_cast<double>(sound.frames()) / kSampleRate;
  measure.loudness = Loudness(sound);

  float peak = 0;
  double sum = 0, power = 0;
  for (const auto* channel : {&sound.left, &sound.right}) {
    for (const float sample : *channel) {
      peak = std::max(peak, std::abs(sample));
      sum += sample;
      power += sample * sample;
    }
  }
  measure.peak = Decibels(peak);
  measure.offset =
      Decibels(static_cast<float>(std::abs(sum) / (2.0 * static_cast<double>(sound.frames()))));
  measure.edge = Decibels(std::max(EdgeOf(sound.left, loops), EdgeOf(sound.right, loops)));

  for (int band = 0; band < 5; ++band) {
    const float from = band > 0 ? kCorners[band - 1] : 0, to = band < 4 ? kCorners[band] : 0;
    const float share = (PowerBetween(sound.left, from, to) + PowerBetween(sound.right, from, to)) /
                        static_cast<float>(power);
    measure.bands[band] = Decibels(std::sqrt(share));
  }
  return measure;
}

std::vector<std::string> Faults(const Measure& measure, bool music) {
  std::vector<std::string> faults;
  if (measure.peak > -1) faults.push_back("peaks above -1 dB");
  if (measure.offset > -60) faults.push_back("is off centre");
  if (measure.edge > (music ? -24 : -40))
    faults.push_back(music ? "clicks at the loop point" : "clicks at an edge");
  if (music && std::abs(measure.loudness + 16) > 1) faults.push_back("is not at -16 LUFS");
  if (music && measure.bands[0] > -3) faults.push_back("is muddy below 120 Hz");
  if (measure.bands[3] > -3) faults.push_back("is harsh between 2 and 5 kHz");
  return faults;
}

}  // namespace content::sounds
