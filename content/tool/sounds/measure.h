// measure.h
// Measures a finished file as a player hears it.
#pragma once

#include <string>
#include <vector>

#include "content/tool/sounds/play/signal.h"

namespace content::sounds {

struct Measure {
  double seconds = 0;
  float loudness = 0;  // LUFS
  float peak = 0;      // dB
  float offset = 0;    // dB of the mean of all samples
  float edge = 0;  // dB of the loudest sample at the very start and end; for a loop, of the jump
                   // between them
  // dB of each part of the spectrum against the whole: below 120 Hz, 120–500 Hz, 0.5–2, 2–5 and
  // above 5 kHz.
  float bands[5] = {};
};

Measure MeasureSound(const Stereo& sound, bool loops);
// What is wrong with it; empty when all is well.
std::vector<std::string> Faults(const Measure& measure, bool music);

}  // namespace content::sounds
