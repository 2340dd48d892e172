#include "content/tool/sounds/score/score_text.h"

#include <cstdlib>
#include <fstream>
#include <sstream>

namespace content::sounds {

namespace {

bool ParseNumber(const std::string& word, float& number) {
  char* end = nullptr;
  number = std::strtof(word.c_str(), &end);
  return !word.empty() && *end == '\0';
}

}  // namespace

const std::string& ScoreLine::Word(size_t index) const {
  if (index >= words.size()) Fail("something is missing after \"" + words.back() + "\"");
  return words[index];
}

float ScoreLine::Number(size_t index) const {
  float number = 0;
  if (!ParseNumber(Word(index), number)) Fail("\"" + words[index] + "\" is not a number");
  return number;
}

bool ScoreLine::IsNumber(size_t index) const {
  float number = 0;
  return index < words.size() && ParseNumber(words[index], number);
}

std::vector<ScoreLine> ReadScoreLines(const std::filesystem::path& path) {
  std::ifstream file(path);
  if (!file) throw std::runtime_error("cannot read " + path.string());

  std::vector<ScoreLine> lines;
  std::string text;
  for (int number = 1; std::getline(file, text); ++number) {
    ScoreLine line{path.string() + ":" + std::to_string(number), {}};
    std::istringstream words(text);
    for (std::string word; words >> word && word != "#";) line.words.push_back(word);
    if (!line.words.empty()) lines.push_back(std::move(line));
  }
  return lines;
}

}  // namespace content::sounds
