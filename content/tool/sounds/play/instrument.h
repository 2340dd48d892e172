// instrument.h
// An instrument is a few layers that sound together. Each layer is one line of a score:
//   layer SOURCE SETTING NUMBERS SETTING NUMBERS …
#pragma once

#include <map>
#include <string>
#include <vector>

#include "content/tool/sounds/score/score_text.h"

namespace content::sounds {

struct Layer {
  enum class Source { kSine, kTriangle, kSaw, kSquare, kPluck, kMetal, kNoise };

  Source source = Source::kSine;
  float level = 0;   // dB
  float pan = 0;     // -1 left … 1 right
  float wait = 0;    // seconds before it starts
  float tune = 1;    // multiple of the note's frequency
  float hertz = 0;   // a fixed frequency instead of the note's; 0 = none
  float spread = 0;  // cents between three copies across the stereo picture; 0 = one copy

  float attack = 0.002f;  // seconds
  float decay = 0.5f;     // seconds to fall by 60 dB
  float sustain = 0;      // share that stays while the note is held
  float release = 0;      // seconds to fall by 60 dB after the note; 0 = rings on (drums)

  float slideFrom = 0;     // semitones away from the note at the start …
  float slideTime = 0.1f;  // … and the seconds until it is nearly there
  float vibrato = 0;       // cents
  float vibratoRate = 5.2f;
  float vibratoWait = 0.25f;
  float tremolo = 0;  // share of the level, 0 … 1
  float tremoloRate = 5;

  float fmRatio = 1;  // second sine that bends the first (sine only)
  float fmDepth = 0;
  float fmDecay = 1;
  float ring = 1;       // seconds a plucked string rings
  float bright = 0.5f;  // how bright that string is, 0 … 1

  float low = 0;  // corners in hertz; 0 = no such filter
  float lowQ = 0.7f;
  float band = 0;
  float bandQ = 1;
  float high = 0;
  float sweepFrom = 1;     // the low and band corners start at this multiple …
  float sweepTime = 0.1f;  // … and take this long to settle
  float drive = 0;         // soft saturation, 0 … 10

  // What a throat does to a wave or to breath: its pitch is never twice the same, and the mouth
  // lets three notes through, which the sweep moves, too.
  float rough = 0;                           // share by which a period may be longer or shorter
  float mouth1 = 0, mouth2 = 0, mouth3 = 0;  // hertz; 0 = no mouth
};

struct Instrument {
  std::vector<Layer> layers;
};

using Instruments = std::map<std::string, Instrument>;

// Reads "instrument NAME" blocks and adds them to `instruments`.
void ReadInstruments(const std::filesystem::path& path, Instruments& instruments);

}  // namespace content::sounds
