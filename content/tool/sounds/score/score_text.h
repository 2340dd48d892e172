// score_text.h
// Reads the scores as lines of words. "#" followed by a blank starts a remark; empty lines are left
// out.
#pragma once

#include <filesystem>
#include <stdexcept>
#include <string>
#include <vector>

namespace content::sounds {

struct ScoreLine {
  std::string place;               // "…/title.song:12", for messages
  std::vector<std::string> words;  // never empty

  [[noreturn]] void Fail(const std::string& why) const {
    throw std::runtime_error(place + ": " + why);
  }
  // The word at `index`; fails when the line is shorter.
  const std::string& Word(size_t index) const;
  // The word at `index` as a number; fails when it is none.
  float Number(size_t index) const;
  bool IsNumber(size_t index) const;
};

std::vector<ScoreLine> ReadScoreLines(const std::filesystem::path& path);

}  // namespace content::sounds
