// recording.h
// What a player hears, in parts, and its measures. `JOURNEY_SOUNDS` names a folder for who wants to
// listen himself.
//
//   Recording recording(player);
//   recording.Begin("house");
//   player.Pause(600);
//   EXPECT_LT(recording.End()[0].silence, 2);
#pragma once

#include <fmt/format.h>

#include <cstdlib>
#include <fstream>
#include <set>

#include "content/tool/sounds/play/master.h"
#include "content/tool/sounds/sound_file.h"
#include "core/ground.h"
#include "tests/journey/players/road_player.h"

class Recording {
 public:
  struct Part {
    std::string name;
    content::sounds::Stereo sound{0};
    double silence = 0;           // the longest, seconds
    double mixture = 0;           // the longest time with more than one piece of music, seconds
    std::set<std::string> music;  // the pieces that were heard
    float loudness = 0;           // LUFS
  };

  explicit Recording(RoadPlayer& player) : player_(player), mixer_(player.program.ground.mixer) {
    mixer_.listener = [this](std::span<const float> mix) { Hear(mix); };
  }
  ~Recording() { mixer_.listener = {}; }

  // Goes on with a part of that name, if there is one.
  void Begin(const std::string& name) {
    if (name == part_.name) return;
    Put();
    const auto known = std::ranges::find(parts_, name, &Part::name);
    part_ = known == parts_.end() ? Part{.name = name} : std::move(*known);
    if (known != parts_.end()) parts_.erase(known);
    silent_ = mixed_ = 0;
  }
  // All parts, measured.
  std::vector<Part> End() {
    Put();
    for (Part& part : parts_) {
      part.loudness = content::sounds::Loudness(part.sound);
      std::string music;
      for (const std::string& name : part.music) music += " " + name;
      fmt::print("{:<16}{:6.1f} s{:7.1f} LUFS{:6.1f} s silent{:6.2f} s mixed {}\n", part.name,
                 Seconds(part.sound.frames()), part.loudness, part.silence, part.mixture, music);
      const char* folder = std::getenv("JOURNEY_SOUNDS");
      if (folder)
        content::sounds::WriteSound(fmt::format("{}/{}.mp3", folder, part.name), part.sound, 2);
    }
    return std::exchange(parts_, {});
  }

 private:
  static double Seconds(std::size_t frames) {
    return double(frames) / content::sounds::kSampleRate;
  }
  void Put() {
    if (part_.sound.frames() > 0) parts_.push_back(std::exchange(part_, {}));
  }

  void Hear(std::span<const float> mix) {
    if (part_.name.empty()) return;
    constexpr float kAudible = 0.002f;  // -54 dB
    float peak = 0;
    for (std::size_t i = 0; i + 1 < mix.size(); i += 2) {
      part_.sound.left.push_back(mix[i]);
      part_.sound.right.push_back(mix[i + 1]);
      peak = std::max({peak, std::abs(mix[i]), std::abs(mix[i + 1])});
    }
    const double passed = Seconds(mix.size() / 2);
    silent_ = peak < kAudible ? silent_ + passed : 0;
    part_.silence = std::max(part_.silence, silent_);

    int pieces = 0;
    for (const auto& sound : mixer_.heard()) {
      constexpr double kShortest = 20'000;  // ms; what else is long is the noise of a place
      if (sound->lengthMs() < kShortest) continue;
      part_.music.insert(NameOf(*sound));
      ++pieces;
    }
    mixed_ = pieces > 1 ? mixed_ + passed : 0;
    part_.mixture = std::max(part_.mixture, mixed_);
  }

  // By its bytes: films bring their sounds without a name.
  std::string NameOf(const platform::media::Sound& sound) {
    std::string& name = names_[sound.file()];
    if (!name.empty()) return name;
    const auto& file = *sound.file();
    for (const auto& entry : std::filesystem::directory_iterator(player_.content + "/res/sound")) {
      if (entry.file_size() != file.size()) continue;
      std::ifstream in(entry.path(), std::ios::binary);
      if (std::equal(file.begin(), file.end(), std::istreambuf_iterator<char>(in),
                     [](std::uint8_t a, char b) { return a == std::uint8_t(b); })) {
        return name = entry.path().stem().string();
      }
    }
    return name = "?";
  }

  RoadPlayer& player_;
  platform::media::Mixer& mixer_;
  Part part_;  // that runs
  std::vector<Part> parts_;
  std::map<platform::media::SoundBytes, std::string> names_;
  double silent_ = 0, mixed_ = 0;  // for how long now
};
