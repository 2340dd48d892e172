#include "localserver/players/voices.h"

#include <fmt/format.h>

namespace localserver {
namespace {

// A tag, or the first frame.
bool isMp3(std::string_view bytes) {
  const bool frame = bytes.size() > 2 && bytes[0] == '\xFF' && (bytes[1] & 0xE0) == 0xE0;
  return frame || bytes.starts_with("ID3");
}

}  // namespace

std::optional<std::string> Voices::Add(std::string_view mp3, std::int64_t epochMs) {
  if (awaited_ == 0 || mp3.size() > kLargest || !isMp3(mp3)) return std::nullopt;
  // Sorted by name, the oldest stands first.
  const std::string id = fmt::format("{:012x}{:06x}", epochMs, random_.below(1 << 24));
  if (!folder_.Write(FileOf(id), mp3)) return std::nullopt;
  --awaited_;
  const auto files = folder_.List();
  for (std::size_t i = 0; i + kKept < files.size(); ++i) folder_.Remove(files[i]);
  return id;
}

}  // namespace localserver
