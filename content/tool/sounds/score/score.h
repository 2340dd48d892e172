// score.h
// A piece of music as it is written: sections of bars, and the order in which they are played.
// The notation is explained in scores/title.song.
#pragma once

#include <map>

#include "content/tool/sounds/score/song.h"

namespace content::sounds {

using Bar = std::vector<std::string>;  // its signs, which share its time evenly

struct BarLine {
  ScoreLine source;
  std::vector<Bar> bars;
};

struct Section {
  int bars = 0;
  std::map<std::string, BarLine> lines;  // by track; "chords" has the harmony
};

struct Score {
  float tempo = 120;     // beats a minute
  float swing = 0.5f;    // where the middle of a beat falls: 0.5 straight, 0.67 triplets
  float loose = 0;       // milliseconds that notes fall off the beat
  float room = 0.7f;     // seconds
  float loudness = -16;  // LUFS
  std::vector<Track> tracks;
  std::map<std::string, Section> sections;
  std::vector<Section> order;
};

Score ReadScore(const std::filesystem::path& path);

}  // namespace content::sounds
