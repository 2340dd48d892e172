#include "base/text/safe_path.h"

#include <algorithm>

#include "base/text/text.h"

namespace base {
namespace {

constexpr std::size_t kLongestPart = 255;
constexpr std::size_t kLongestPath = 1024;

bool IsForbidden(char c) {
  return static_cast<unsigned char>(c) < 0x20 || c == 0x7F || c == '\\' || c == ':';
}

bool FitsName(char c) {
  const char small = static_cast<char>(c | 0x20);
  return (small >= 'a' && small <= 'z') || (c >= '0' && c <= '9') || c == '-' || c == '_' ||
         c == '.';
}

}  // namespace

std::optional<SafePath> SafePath::Parse(std::string_view text) {
  if (text.starts_with('/') || text.size() > kLongestPath) return {};
  if (std::any_of(text.begin(), text.end(), IsForbidden)) return {};
  std::string path;
  for (const std::string_view part : Split(text, "/")) {
    if (part.empty() || part == ".") continue;
    if (part == ".." || part.size() > kLongestPart) return {};
    if (!path.empty()) path += '/';
    path += part;
  }
  if (path.empty()) return {};
  return SafePath(std::move(path));
}

std::optional<SafePath> SafePath::ParseRooted(std::string_view text) {
  if (text.starts_with('/')) text.remove_prefix(1);
  return Parse(text);
}

std::string SafePath::name() const { return text_.substr(text_.rfind('/') + 1); }

std::optional<std::string> SafeName(std::string_view text) {
  if (text.empty() || text.size() > kLongestPart || text.front() == '.') return {};
  if (!std::all_of(text.begin(), text.end(), FitsName)) return {};
  return std::string(text);
}

}  // namespace base
