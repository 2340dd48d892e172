#include "content/tool/sounds/score/harmony_check.h"

#include <algorithm>
#include <set>

namespace content::sounds {

namespace {

constexpr double kLong = 0.45;  // beats that a clash must last to be heard as one

const char* const kNames[] = {"C", "C#", "D", "Eb", "E", "F", "F#", "G", "G#", "A", "Bb", "B"};

std::string NameOf(float pitch) {
  const int note = static_cast<int>(pitch);
  return kNames[note % 12] + std::to_string(note / 12 - 1);
}

bool IsDrum(const Song& song, const SongNote& note) {
  return song.tracks[note.track].from < 0 && note.note.pitch == kDrumPitch;
}

const SongChord* ChordAt(const Song& song, double time) {
  for (const auto& chord : song.chords) {
    if (time >= chord.start - 0.02 && time < chord.end - 0.02) return &chord;
  }
  return nullptr;
}

// Seconds that both notes sound together.
double Shared(const SongNote& a, const SongNote& b) {
  return std::min(a.start + a.note.length, b.start + b.note.length) - std::max(a.start, b.start);
}

}  // namespace

std::vector<std::string> CheckHarmony(const Song& song) {
  std::set<std::string> faults;
  const auto place = [&](double time) {
    return song.name + " bar " +
           std::to_string(static_cast<int>((time + 0.03) / song.beat / 4) + 1) + ": ";
  };

  for (size_t i = 0; i < song.notes.size(); ++i) {
    const auto& note = song.notes[i];
    const auto* chord = ChordAt(song, note.start);
    if (!chord || IsDrum(song, note)) continue;
    const auto& track = song.tracks[note.track].name;

    // A semitone above a chord note is the one distance that hides the chord.
    const int pitch = static_cast<int>(note.note.pitch);
    const bool foreign = !chord->chord.Contains(pitch) && chord->chord.Contains(pitch - 1);
    if (foreign && note.note.length > 0.9 * song.beat) {
      faults.insert(place(note.start) + track + " " + NameOf(note.note.pitch) + " does not fit " +
                    chord->name);
    }

    for (size_t j = i + 1; j < song.notes.size(); ++j) {
      const auto& other = song.notes[j];
      const int apart = std::abs(pitch - static_cast<int>(other.note.pitch));
      if (IsDrum(song, other) || (apart != 1 && apart != 13) ||
          Shared(note, other) < kLong * song.beat)
        continue;
      if (chord->chord.Contains(pitch) &&
          chord->chord.Contains(static_cast<int>(other.note.pitch)) && apart == 13)
        continue;
      faults.insert(place(std::max(note.start, other.start)) + track + " " +
                    NameOf(note.note.pitch) + " against " + song.tracks[other.track].name + " " +
                    NameOf(other.note.pitch) + " over " + chord->name);
    }
  }
  return {faults.begin(), faults.end()};
}

}  // namespace content::sounds
