// safe_path.h
// A path that came from data, a server, a pack or an archive: relative, without "..", and therefore
// inside the folder it is joined to. Files are opened only through a root and a SafePath.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace base {

class SafePath {
 public:
  // "./res//a" becomes "res/a". Nothing for absolute paths, "..", "\", ":", control characters, a
  // part over 255 bytes or a path over 1024.
  static std::optional<SafePath> Parse(std::string_view text);
  // Packs and resource lists write one "/" before their paths.
  static std::optional<SafePath> ParseRooted(std::string_view text);

  const std::string& text() const { return text_; }
  std::string name() const;  // the last part
  bool operator==(const SafePath&) const = default;

 private:
  explicit SafePath(std::string text) : text_(std::move(text)) {}
  std::string text_;
};

// One file name made of a player's or item's id: letters, digits, "-", "_", and "." not first.
// Nothing for any other text.
std::optional<std::string> SafeName(std::string_view text);

}  // namespace base
