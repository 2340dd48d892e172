// chord.h
// Notes and chords by name: "F#4", "Bbmaj9", "A7sus", "C/E".
#pragma once

#include <optional>
#include <string>
#include <vector>

namespace content::sounds {

// The pitch of a note name (60 = C4); none when it is not one.
std::optional<int> PitchOf(const std::string& name);

class Chord {
 public:
  // None when `name` is no chord.
  static std::optional<Chord> Read(const std::string& name);

  // The chord's own note for a step of the scale (1 root, 3 third, 5 fifth, 7 seventh, 8 octave …),
  // counted from the lowest root that is not below `from`.
  int Step(int step, int from) const;
  // A close hand position within about an octave above `from`. Chords of four notes and more leave
  // the root to the bass; neighbouring chords move as little as they can.
  std::vector<int> Voicing(int from) const;
  bool Contains(int pitch) const;
  int root() const { return root_; }  // 0 = C … 11 = B
  int bass() const { return bass_; }

 private:
  int root_ = 0;
  int bass_ = 0;
  std::vector<int> intervals_;  // semitones above the root
};

}  // namespace content::sounds
