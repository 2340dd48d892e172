#include "content/tool/check/vocabulary.h"

#include <algorithm>
#include <cctype>

#include "base/codec/json.h"
#include "base/codec/xml.h"
#include "base/text/text.h"
#include "content/tool/sources/read_json.h"
#include "content/tool/target.h"

namespace content {
namespace {

using base::Value;

constexpr const char* kProgram[] = {"/../../src", "/../../localserver"};
constexpr std::size_t kLong = 7;  // shorter words are alike by chance
constexpr const char* kDigits = "0123456789";
constexpr std::string_view kSides = "xyzwh";  // other single letters mean too much to mean anything

bool IsLetterOrDigit(char c) { return std::isalnum(static_cast<unsigned char>(c)) != 0; }
bool IsCapital(char c) { return std::isupper(static_cast<unsigned char>(c)) != 0; }

template <class IsInside>
std::vector<std::string_view> Cut(std::string_view text, IsInside isInside) {
  std::vector<std::string_view> words;
  for (const auto* at = text.begin(); at != text.end();) {
    const auto* begin = std::find_if(at, text.end(), isInside);
    at = std::find_if_not(begin, text.end(), isInside);
    if (begin != at) words.emplace_back(begin, at);
  }
  return words;
}
// "story.g0_i2" has the parts "story", "g0" and "i2".
std::vector<std::string_view> PartsOf(std::string_view name) { return Cut(name, IsLetterOrDigit); }

// "prop" of "prop12".
std::string_view Uncounted(std::string_view name) {
  return name.substr(0, name.find_last_not_of(kDigits) + 1);
}

}  // namespace

bool IsNearly(std::string_view word, std::string_view known) {
  const auto [a, b] = std::ranges::mismatch(word, known);
  word.remove_prefix(a - word.begin());
  known.remove_prefix(b - known.begin());
  while (!word.empty() && !known.empty() && word.back() == known.back()) {
    word.remove_suffix(1);
    known.remove_suffix(1);
  }
  const bool isSwapped =
      word.size() == 2 && known.size() == 2 && word[0] == known[1] && word[1] == known[0];
  return isSwapped || (word.size() <= 1 && known.size() <= 1);
}

std::vector<std::string_view> WordsOf(std::string_view script) {
  return Cut(script, [](char c) { return c == '_' || IsLetterOrDigit(c); });
}

Vocabulary::Vocabulary(const Folder& sources, const Folder& target) {
  for (const char* place : kProgram) {
    const Folder program(sources.place() + place);
    for (const std::string& file : FilesBelow(program, "")) {
      if (file.ends_with(".cpp") || file.ends_with(".h")) ReadProgram(program.Read(file)->view());
    }
  }
  for (const std::string& file : FilesBelow(sources, "")) {
    if (!file.ends_with(".as")) continue;
    const auto script = sources.Read(file);
    for (const std::string_view word : WordsOf(script->view())) scripts_.emplace(word);
  }
  const Value needs = ReadJson(sources, "needs.json");
  for (const Value& row : needs["needs"].items()) {
    for (const Value& key : row["keys"].items()) {
      for (const std::string_view part : PartsOf(key.text())) names_.emplace(part);
    }
  }
  for (const std::string& table : target.List("tables")) {
    ReadTable(base::ParseJson(target.Read("tables/" + table)->view()));
  }
  AddFiles(target);
}

// A text with blanks is said to somebody, and names nothing.
void Vocabulary::ReadProgram(std::string_view source) {
  for (const std::string_view line : base::Split(source, "\n")) {
    const std::size_t first = line.find_first_not_of(' ');
    if (first == line.npos || line.substr(first).starts_with("//") || line[first] == '#') continue;
    for (std::size_t at = line.find('"'); at != line.npos; at = line.find('"', at + 1)) {
      const std::size_t begin = at + 1;
      at = line.find('"', begin);
      while (at != line.npos && line[at - 1] == '\\') at = line.find('"', at + 1);
      if (at == line.npos) break;
      const std::string_view text = line.substr(begin, at - begin);
      if (text.find(' ') != text.npos) continue;
      for (const std::string_view part : PartsOf(text)) words_.emplace(part);
    }
  }
}

// Its rows are counted: "prop1", "role0", "instance3".
void Vocabulary::ReadTable(const Value& node) {
  for (const auto& [key, value] : node.entries()) {
    const std::string stem(Uncounted(key));
    if (stem.size() == key.size() || !value.isRecord() || !words_.contains(stem)) continue;
    names_.emplace(key);
    counted_.insert(stem);
  }
  for (const Value& item : node.items()) {
    if (item.isContainer()) ReadTable(item);
  }
}

void Vocabulary::AddFiles(const Folder& target) {
  const auto symbols = target.Read("res/library/symbols.json");
  for (const std::string& name : base::ParseJson(symbols ? symbols->view() : "").keys()) {
    pictures_.insert(name);
  }
  for (const std::string& file : FilesBelow(target, "res/")) {
    for (const std::string_view folder : base::Split(file, "/")) {
      names_.emplace(folder);
      names_.emplace(folder.substr(0, folder.rfind('.')));
    }
    const auto xml =
        file.ends_with(".xml") ? base::ParseXml(target.Read(file)->view()) : std::nullopt;
    for (const base::XmlNode& picture : xml ? xml->children : std::vector<base::XmlNode>()) {
      pictures_.insert(picture.attribute("name").toText());
    }
  }
}

bool Vocabulary::Knows(std::string_view name) const {
  const std::string whole(name);
  if (words_.empty() || names_.contains(whole) || pictures_.contains(whole)) return true;
  if (name.size() == 1) return kSides.find(name) != kSides.npos;
  return std::ranges::all_of(PartsOf(name), [&](auto part) { return KnowsPart(part); });
}

bool Vocabulary::IsMisspelt(std::string_view name) const {
  return std::ranges::any_of(PartsOf(name), [&](std::string_view part) {
    const auto isMeant = [&](const std::string& word) { return IsNearly(part, word); };
    const bool isLong = part.size() >= kLong;
    return !KnowsPart(part) &&
           (IsCounted(part) || (isLong && std::ranges::any_of(words_, isMeant)));
  });
}

bool Vocabulary::IsCounted(std::string_view part) const {
  const std::string_view stem = Uncounted(part);
  return stem.size() < part.size() && counted_.contains(std::string(stem));
}

bool Vocabulary::KnowsPart(std::string_view part) const {
  const auto isWord = [&](std::string_view word) { return words_.contains(std::string(word)); };
  const std::string_view stem = Uncounted(part);
  if (stem.empty() || isWord(part) || names_.contains(std::string(part))) return true;
  if (IsCounted(part)) return false;
  if (isWord(stem)) return true;
  for (std::size_t i = 1; i < stem.size(); ++i) {  // the program puts names together: key + "Tip"
    if (IsCapital(stem[i]) && isWord(stem.substr(i)) && KnowsPart(stem.substr(0, i))) return true;
  }
  return false;
}

}  // namespace content
