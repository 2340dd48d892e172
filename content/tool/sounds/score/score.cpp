#include "content/tool/sounds/score/score.h"

namespace content::sounds {

namespace {

// Every setting of a track takes one number.
const std::map<std::string, float Track::*> kTrackSettings = {
    {"level", &Track::level}, {"pan", &Track::pan},   {"room", &Track::room},
    {"echo", &Track::echo},   {"hold", &Track::hold},
};

// Splits "A4 - | % | ." into bars; "%" repeats the bar before.
std::vector<Bar> ReadBars(const ScoreLine& line) {
  std::vector<Bar> bars(1);
  for (size_t i = 1; i < line.words.size(); ++i) {
    if (line.words[i] == "|") {
      bars.emplace_back();
    } else if (line.words[i] == "%") {
      if (bars.size() < 2) line.Fail("\"%\" has no bar before it");
      bars.back() = bars[bars.size() - 2];
    } else {
      bars.back().push_back(line.words[i]);
    }
  }
  for (const auto& bar : bars) {
    if (bar.empty()) line.Fail("an empty bar");
  }
  return bars;
}

Track ReadTrack(const ScoreLine& line) {
  Track track;
  track.name = line.Word(1);
  track.instrument = line.Word(2);
  track.place = line.place;
  for (size_t i = 3; i < line.words.size(); i += 2) {
    if (line.words[i] == "from") {
      const auto pitch = PitchOf(line.Word(i + 1));
      if (!pitch) line.Fail("\"from\" wants a note");
      track.from = *pitch;
      continue;
    }
    const auto setting = kTrackSettings.find(line.words[i]);
    if (setting == kTrackSettings.end()) line.Fail("unknown setting \"" + line.words[i] + "\"");
    track.*setting->second = line.Number(i + 1);
  }
  return track;
}

const std::map<std::string, float Score::*> kScoreSettings = {
    {"tempo", &Score::tempo}, {"swing", &Score::swing},       {"loose", &Score::loose},
    {"room", &Score::room},   {"loudness", &Score::loudness},
};

const Section& FindSection(const Score& score, const ScoreLine& line, size_t word) {
  const auto found = score.sections.find(line.Word(word));
  if (found == score.sections.end()) line.Fail("there is no section \"" + line.words[word] + "\"");
  return found->second;
}

void AddToSection(const ScoreLine& line, Section& section) {
  const auto bars = ReadBars(line);
  const auto count = static_cast<int>(bars.size());
  if (line.words[0] == "chords") section.bars = count;
  if (section.bars == 0) line.Fail("a section begins with its chords");
  if (section.bars % count != 0)
    line.Fail(std::to_string(count) + " bars do not fit into the section");
  section.lines[line.words[0]] = {line, bars};
}

}  // namespace

Score ReadScore(const std::filesystem::path& path) {
  Score score;
  Section* section = nullptr;
  for (const auto& line : ReadScoreLines(path)) {
    const auto& word = line.words[0];
    const auto setting = kScoreSettings.find(word);
    if (setting != kScoreSettings.end()) {
      score.*setting->second = line.Number(1);
    } else if (word == "track") {
      score.tracks.push_back(ReadTrack(line));
    } else if (word == "section") {
      section = &score.sections[line.Word(1)];
      if (line.words.size() > 2 && line.words[2] == "like") *section = FindSection(score, line, 3);
    } else if (word == "order") {
      for (size_t i = 1; i < line.words.size(); ++i)
        score.order.push_back(FindSection(score, line, i));
    } else if (section) {
      AddToSection(line, *section);
    } else {
      line.Fail("unknown word \"" + word + "\"");
    }
  }
  return score;
}

}  // namespace content::sounds
