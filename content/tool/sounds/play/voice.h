// voice.h
// Plays one note on one instrument.
#pragma once

#include "content/tool/sounds/play/instrument.h"
#include "content/tool/sounds/play/signal.h"

namespace content::sounds {

struct Note {
  float pitch = 60;     // semitones; 60 is the middle C, 69 the A of 440 Hz
  float length = 0.2f;  // seconds held
  float force = 0.8f;   // how hard it is struck, 0 … 1; also makes it brighter
  uint32_t seed = 1;    // notes of the same seed have the same noise
};

Stereo PlayNote(const Instrument& instrument, const Note& note);

}  // namespace content::sounds
