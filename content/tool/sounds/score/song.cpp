#include "content/tool/sounds/score/song.h"

#include <cstdlib>

#include "content/tool/sounds/score/score.h"

namespace content::sounds {

namespace {

// Turns the sections of a song into notes, one after the other.
class Player {
 public:
  Player(Song& song, double swing) : song_(song), swing_(swing) {}

  // All chords come first, since a bass line may lead into the next section.
  void Play(const std::vector<Section>& order) {
    for (const auto& section : order) {
      ReadHarmony(section);
      firstBar_ += section.bars;
    }
    song_.length = firstBar_ * 4 * song_.beat;

    firstBar_ = 0;
    for (const auto& section : order) {
      for (const auto& [name, line] : section.lines) {
        if (name != "chords") PlayLine(name, line, section.bars);
      }
      firstBar_ += section.bars;
    }
  }

 private:
  // Seconds of a point of the song in bars. Swing delays the middle of every beat.
  double TimeOf(double bars) const {
    const double beats = bars * 4;
    const double whole = std::floor(beats + 1e-9);
    const double part = beats - whole;
    const double swung = part < 0.5 ? part * 2 * swing_ : swing_ + (part - 0.5) * 2 * (1 - swing_);
    return (whole + swung) * song_.beat;
  }

  void ReadHarmony(const Section& section) {
    const auto found = section.lines.find("chords");
    if (found == section.lines.end()) return;
    const auto& line = found->second;
    for (int bar = 0; bar < section.bars; ++bar) {
      const auto& names = line.bars[bar % line.bars.size()];
      for (size_t i = 0; i < names.size(); ++i) {
        const auto chord = Chord::Read(names[i]);
        if (!chord) line.source.Fail("unknown chord \"" + names[i] + "\"");
        const double share = 1.0 / static_cast<double>(names.size());
        const double start = firstBar_ + bar + static_cast<double>(i) * share;
        song_.chords.push_back({TimeOf(start), TimeOf(start + share), names[i], *chord});
      }
    }
  }

  void PlayLine(const std::string& name, const BarLine& line, int bars) {
    size_t track = 0;
    while (track < song_.tracks.size() && song_.tracks[track].name != name) ++track;
    if (track == song_.tracks.size()) line.source.Fail("there is no track \"" + name + "\"");

    std::vector<size_t> sounding;  // notes that a "-" makes longer
    for (int bar = 0; bar < bars; ++bar) {
      const auto& tokens = line.bars[bar % line.bars.size()];
      for (size_t i = 0; i < tokens.size(); ++i) {
        const double share = 1.0 / static_cast<double>(tokens.size());
        const double start = firstBar_ + bar + static_cast<double>(i) * share;
        const double end = start + share;
        if (tokens[i] == ".") {
          sounding.clear();
        } else if (tokens[i] == "-") {
          for (const size_t note : sounding) Hold(song_.notes[note], end);
        } else {
          sounding = Strike(track, tokens[i], start, end, line.source);
        }
      }
    }
  }

  void Hold(SongNote& note, double end) {
    note.note.length =
        static_cast<float>((TimeOf(end) - note.start) * song_.tracks[note.track].hold);
  }

  std::vector<size_t> Strike(size_t track, std::string token, double start, double end,
                             const ScoreLine& line) {
    float force = 0.8f;
    if (token.size() > 1 && token.back() == '!') force = 1;
    if (token.size() > 1 && token.back() == '?') force = 0.55f;
    if (force != 0.8f) token.pop_back();

    std::vector<size_t> struck;
    for (const int pitch : PitchesOf(song_.tracks[track], token, TimeOf(start), line)) {
      SongNote note{track, TimeOf(start), {static_cast<float>(pitch), 0, force, 0}};
      note.note.seed = static_cast<uint32_t>(song_.notes.size() + 1);
      Hold(note, end);
      struck.push_back(song_.notes.size());
      song_.notes.push_back(note);
    }
    return struck;
  }

  // "A4" is that note, "x" the chord (or the one sound of a drum), "5" a step of the chord, ">"
  // leads up into the next chord from a semitone below and "<" down from a semitone above.
  std::vector<int> PitchesOf(const Track& track, const std::string& token, double time,
                             const ScoreLine& line) const {
    if (const auto pitch = PitchOf(token)) return {*pitch};
    if (token == "x" && track.from < 0) return {kDrumPitch};
    if (track.from < 0 || song_.chords.empty()) line.Fail("unknown note \"" + token + "\"");

    size_t at = song_.chords.size() - 1;
    while (at > 0 && song_.chords[at].start > time + 1e-6) --at;
    const auto& chord = song_.chords[at].chord;
    const auto& next = song_.chords[at + 1 < song_.chords.size() ? at + 1 : 0].chord;
    if (token == "x") return chord.Voicing(track.from);
    if (token == ">") return {next.Step(1, track.from) - 1};
    if (token == "<") return {next.Step(1, track.from) + 1};
    const int step = std::atoi(token.c_str());
    if (step < 1 || step > 13) line.Fail("unknown note \"" + token + "\"");
    return {chord.Step(step, track.from)};
  }

  Song& song_;
  double swing_;
  int firstBar_ = 0;  // of the section at hand
};

// One line of an effect: INSTRUMENT START LEVEL ROOM NOTES… [every SECONDS] [held SECONDS]
void AddLayer(const ScoreLine& line, Song& effect) {
  Track track;
  track.instrument = line.words[0];
  track.place = line.place;
  track.level = line.Number(2);
  track.room = line.Number(3);
  effect.tracks.push_back(track);

  double every = 0;
  float held = 0.1f;
  std::vector<std::optional<int>> pitches;  // none = a pause
  for (size_t i = 4; i < line.words.size(); ++i) {
    const auto& word = line.words[i];
    if (word == "every") {
      every = line.Number(++i);
    } else if (word == "held") {
      held = line.Number(++i);
    } else {
      pitches.push_back(PitchOf(word));
      if (!pitches.back() && word != ".") line.Fail("unknown note \"" + word + "\"");
    }
  }

  for (size_t i = 0; i < pitches.size(); ++i) {
    if (!pitches[i]) continue;
    const auto seed = static_cast<uint32_t>(effect.notes.size() + 1);
    const double start = line.Number(1) + static_cast<double>(i) * every;
    effect.notes.push_back(
        {effect.tracks.size() - 1, start, {static_cast<float>(*pitches[i]), held, 1, seed}});
  }
}

// Hands are not clockwork: a few milliseconds and a little force either way, the same in every
// build.
void Loosen(Song& song, float milliseconds) {
  Random random(7);
  for (auto& note : song.notes) {
    note.start = std::max(0.0, note.start + 0.001 * milliseconds * random.Next());
    note.note.force *= 1 + 0.06f * random.Next();
  }
}

}  // namespace

Song ReadSong(const std::filesystem::path& path) {
  const auto score = ReadScore(path);
  Song song;
  song.name = path.stem().string();
  song.loops = true;
  song.beat = 60.0 / score.tempo;
  song.loudness = score.loudness;
  song.roomSeconds = score.room;
  song.tracks = score.tracks;
  Player(song, score.swing).Play(score.order);
  Loosen(song, score.loose);
  return song;
}

std::vector<Song> ReadEffects(const std::filesystem::path& path) {
  std::vector<Song> effects;
  for (const auto& line : ReadScoreLines(path)) {
    if (line.words[0] != "effect") {
      if (effects.empty()) line.Fail("expected \"effect\"");
      AddLayer(line, effects.back());
      continue;
    }
    Song effect;
    effect.name = line.Word(1);
    effect.loudness = line.Number(2);
    effect.roomSeconds = line.Number(3);
    effects.push_back(effect);
  }
  return effects;
}

}  // namespace content::sounds
