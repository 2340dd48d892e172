// harmony_check.h
// Proof-reads a song: finds notes that grate, by their intervals.
#pragma once

#include "content/tool/sounds/score/song.h"

namespace content::sounds {

// One line per fault, with its bar: two tracks a semitone apart for long, or a long note that is
// foreign to its chord.
std::vector<std::string> CheckHarmony(const Song& song);

}  // namespace content::sounds
