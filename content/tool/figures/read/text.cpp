#include "content/tool/figures/read/text.h"

#include <cstdlib>
#include <fstream>
#include <sstream>
#include <stdexcept>

namespace content::figures {

namespace {

bool IsNumber(const std::string& word) {
  char* end = nullptr;
  std::strtof(word.c_str(), &end);
  return !word.empty() && *end == 0;
}

}  // namespace

bool Line::nextIsNumber() const { return more() && IsNumber(words_[next_]); }

std::string Line::Word() {
  if (!more()) Fail("a word is missing at the end");
  return words_[next_++];
}

float Line::Number() {
  if (!nextIsNumber())
    Fail("a number is missing" + (more() ? " before '" + words_[next_] + "'" : ""));
  return std::strtof(words_[next_++].c_str(), nullptr);
}

bool Line::Take(std::string_view word) {
  if (!more() || words_[next_] != word) return false;
  ++next_;
  return true;
}

void Line::Fail(const std::string& reason) const {
  throw std::runtime_error(place_ + ": " + reason);
}

std::vector<Line> ReadLines(const std::string& path) {
  std::ifstream file(path);
  if (!file) throw std::runtime_error("cannot read " + path);
  std::vector<Line> lines;
  std::string text;
  for (int number = 1; std::getline(file, text); ++number) {
    std::istringstream in(text.substr(0, text.find('#')));
    std::vector<std::string> words;
    for (std::string word; in >> word;) words.push_back(word);
    if (!words.empty()) lines.emplace_back(path + ":" + std::to_string(number), words);
  }
  return lines;
}

}  // namespace content::figures
