#include "content/tool/sounds/score/chord.h"

#include <algorithm>
#include <map>

namespace content::sounds {

namespace {

const std::map<std::string, std::vector<int>> kKinds = {
    {"", {0, 4, 7}},
    {"m", {0, 3, 7}},
    {"5", {0, 7}},
    {"6", {0, 4, 7, 9}},
    {"m6", {0, 3, 7, 9}},
    {"7", {0, 4, 7, 10}},
    {"m7", {0, 3, 7, 10}},
    {"maj7", {0, 4, 7, 11}},
    {"9", {0, 4, 7, 10, 14}},
    {"m9", {0, 3, 7, 10, 14}},
    {"maj9", {0, 4, 7, 11, 14}},
    {"13", {0, 4, 10, 14, 21}},
    {"m7b5", {0, 3, 6, 10}},
    {"dim7", {0, 3, 6, 9}},
    {"7b9", {0, 4, 7, 10, 13}},
    {"7sus", {0, 5, 7, 10}},
    {"9sus", {0, 5, 7, 10, 14}},
    {"add9", {0, 4, 7, 14}},
};

// Reads a letter with its sharps and flats; `at` moves behind it.
std::optional<int> ReadLetter(const std::string& name, size_t& at) {
  static const std::map<char, int> kLetters = {{'C', 0}, {'D', 2}, {'E', 4}, {'F', 5},
                                               {'G', 7}, {'A', 9}, {'B', 11}};
  if (at >= name.size()) return {};
  const auto letter = kLetters.find(name[at]);
  if (letter == kLetters.end()) return {};
  int pitch = letter->second;
  for (++at; at < name.size() && (name[at] == '#' || name[at] == 'b'); ++at)
    pitch += name[at] == '#' ? 1 : -1;
  return pitch;
}

int LowestFrom(int note, int from) { return from + ((note - from) % 12 + 12) % 12; }

}  // namespace

std::optional<int> PitchOf(const std::string& name) {
  size_t at = 0;
  const auto letter = ReadLetter(name, at);
  if (!letter || at + 1 != name.size() || name[at] < '0' || name[at] > '8') return {};
  return *letter + 12 * (name[at] - '0' + 1);
}

std::optional<Chord> Chord::Read(const std::string& name) {
  size_t at = 0;
  const auto root = ReadLetter(name, at);
  if (!root) return {};
  const auto slash = std::min(name.find('/'), name.size());
  const auto kind = kKinds.find(name.substr(at, slash - at));
  if (kind == kKinds.end()) return {};

  Chord chord;
  chord.root_ = (*root + 12) % 12;
  chord.bass_ = chord.root_;
  chord.intervals_ = kind->second;
  if (slash < name.size()) {
    at = slash + 1;
    const auto bass = ReadLetter(name, at);
    if (!bass || at != name.size()) return {};
    chord.bass_ = (*bass + 12) % 12;
  }
  return chord;
}

int Chord::Step(int step, int from) const {
  static constexpr int kMajor[] = {0, 2, 4, 5, 7, 9, 10};
  if (step == 1 || step == 8) return LowestFrom(bass_, from) + (step == 8 ? 12 : 0);
  const int plain = kMajor[(step - 1) % 7];
  int interval = plain;  // the chord may have it a semitone lower or higher, as in a minor third
  for (const int own : intervals_) {
    if (own % 12 == plain) {
      interval = plain;
      break;
    }
    if (std::abs(own % 12 - plain) == 1 && own != 0) interval = own % 12;
  }
  return LowestFrom(root_, from) + interval + (step > 8 ? 12 : 0);
}

std::vector<int> Chord::Voicing(int from) const {
  std::vector<int> notes;
  for (const int interval : intervals_) {
    if (interval == 0 && intervals_.size() >= 4) continue;
    notes.push_back(LowestFrom(root_ + interval, from));
  }
  std::sort(notes.begin(), notes.end());
  // Two neighbours a semitone apart would grate: the lower one goes up an octave.
  for (size_t i = 0; i + 1 < notes.size(); ++i) {
    if (notes[i + 1] - notes[i] == 1) notes[i] += 12;
  }
  std::sort(notes.begin(), notes.end());
  return notes;
}

bool Chord::Contains(int pitch) const {
  return std::any_of(intervals_.begin(), intervals_.end(),
                     [&](int interval) { return (pitch - root_ - interval) % 12 == 0; });
}

}  // namespace content::sounds
