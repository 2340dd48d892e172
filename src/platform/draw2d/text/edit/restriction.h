// restriction.h
// Which characters an input field takes: single ones and ranges ("0-9", "a-zA-Z"). "^" excludes
// what follows it, "\" takes the next character as it stands. An empty text takes everything.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace platform::draw2d {

class Restriction {
 public:
  Restriction() = default;
  explicit Restriction(std::string_view text);

  bool Takes(char32_t character) const;
  const std::string& text() const { return text_; }

 private:
  struct Range {
    char32_t first, last;
    bool taken;
  };
  std::string text_;
  std::vector<Range> ranges_;  // the last that holds a character decides
  bool others_ = true;
};

}  // namespace platform::draw2d
