#include "content/tool/sources/slip.h"

#include <fmt/format.h>

#include <algorithm>

#include "content/tool/target.h"

namespace content {
namespace {

constexpr const char* kPieces = "world/pieces/";

constexpr const char* kBetween = " \n";

// Whether what stands between the two texts is meant.
bool IsMeant(std::string_view before, std::string_view behind, const std::string& key) {
  if (key.empty()) return true;
  if (key == Slip::kIsKey) {
    const std::size_t next = behind.find_first_not_of(kBetween);
    return next != behind.npos && behind[next] == ':';
  }
  const std::size_t colon = before.find_last_not_of(kBetween);
  if (colon == before.npos || before[colon] != ':') return false;
  before = before.substr(0, before.find_last_not_of(kBetween, colon - 1) + 1);
  return before.ends_with('"' + key + '"');
}

// 0 when the word stands nowhere.
long LineOf(const Folder& sources, const std::string& file, const Slip& slip) {
  if (slip.word.empty()) return 0;
  const auto bytes = sources.Read(file);
  const std::string_view text = bytes ? bytes->view() : "";
  const std::string quoted = '"' + slip.word + '"';
  std::size_t before = slip.before;
  for (auto at = text.find(quoted); at != text.npos; at = text.find(quoted, at + 1)) {
    if (!IsMeant(text.substr(0, at), text.substr(at + quoted.size()), slip.key)) continue;
    if (before-- > 0) continue;
    return 1 + std::count(text.begin(), text.begin() + static_cast<long>(at), '\n');
  }
  return 0;
}

}  // namespace

std::string Tell(const Folder& sources, const std::string& file, const Slip& slip) {
  const std::string place = sources.place() + "/";
  if (const long line = LineOf(sources, file, slip)) {
    return fmt::format("{}{}:{}: {}", place, file, line, slip.what());
  }
  for (const std::string& pieces : FilesBelow(sources, kPieces)) {
    const long line = LineOf(sources, pieces, slip);
    if (line)
      return fmt::format("{}{}: {} ({}{}:{})", place, file, slip.what(), place, pieces, line);
  }
  return fmt::format("{}{}: {}", place, file, slip.what());
}

}  // namespace content
