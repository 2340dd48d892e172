#include "content/tool/sounds/make_sounds.h"

#include <cstdio>
#include <future>

#include "content/tool/sounds/measure.h"
#include "content/tool/sounds/play/mixer.h"
#include "content/tool/sounds/score/harmony_check.h"
#include "content/tool/sounds/sound_file.h"

namespace content::sounds {

namespace {

namespace fs = std::filesystem;

struct Scores {
  Instruments instruments;
  std::vector<Song> songs;
};

// Instruments, pieces of music and sound effects, told apart by the ends of their names.
Scores ReadScores(const fs::path& folder) {
  std::vector<fs::path> files;
  for (const auto& entry : fs::directory_iterator(folder)) files.push_back(entry.path());
  std::sort(files.begin(), files.end());

  Scores scores;
  for (const auto& file : files) {
    if (file.extension() == ".instruments") ReadInstruments(file, scores.instruments);
    if (file.extension() == ".song") scores.songs.push_back(ReadSong(file));
    if (file.extension() == ".effects") {
      for (auto& effect : ReadEffects(file)) scores.songs.push_back(std::move(effect));
    }
  }
  return scores;
}

// Builds one file and returns what the player will hear.
Measure Build(const Song& song, const Instruments& instruments, const fs::path& folder) {
  const auto file = folder / (song.name + ".mp3");
  WriteSound(file, Render(song, instruments), song.loops ? 2 : 1);
  return MeasureSound(ReadSound(file), song.loops);
}

void Print(const std::string& name, const Measure& m) {
  std::printf("%-16s%7.2f%8.1f%7.1f%7.0f%7.0f  ", name.c_str(), m.seconds, m.loudness, m.peak,
              m.offset, m.edge);
  for (const float band : m.bands) std::printf("%6.0f", band);
  std::printf("\n");
}

}  // namespace

bool MakeSounds(const fs::path& from, const fs::path& to) {
  const auto scores = ReadScores(from);
  fs::create_directories(to);

  std::vector<std::future<Measure>> measures;
  for (const auto& song : scores.songs) {
    measures.push_back(
        std::async(std::launch::async, [&] { return Build(song, scores.instruments, to); }));
  }

  std::vector<std::string> faults;
  std::printf("%-16s%7s%8s%7s%7s%7s  %6s%6s%6s%6s%6s\n", "name", "sec", "LUFS", "peak", "offset",
              "edge", "<120", "<500", "<2k", "<5k", ">5k");
  for (size_t i = 0; i < scores.songs.size(); ++i) {
    const auto& song = scores.songs[i];
    const auto measure = measures[i].get();
    Print(song.name, measure);
    for (const auto& fault : Faults(measure, song.loops)) faults.push_back(song.name + " " + fault);
    if (song.loops) {
      for (const auto& fault : CheckHarmony(song)) faults.push_back(fault);
    }
  }
  for (const auto& fault : faults) std::printf("%s\n", fault.c_str());
  return faults.empty();
}

}  // namespace content::sounds
