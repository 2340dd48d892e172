// text.h
// Description files: one statement a line, words parted by spaces, "#" starts a comment.
#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace content::figures {

// One statement, read word by word. Errors name the file and the line.
class Line {
 public:
  Line(std::string place, std::vector<std::string> words)
      : place_(std::move(place)), words_(std::move(words)) {}

  bool more() const { return next_ < words_.size(); }
  bool nextIsNumber() const;

  std::string Word();
  float Number();
  // Steps over `word` when it comes next.
  bool Take(std::string_view word);

  [[noreturn]] void Fail(const std::string& reason) const;

 private:
  std::string place_;
  std::vector<std::string> words_;
  size_t next_ = 0;
};

std::vector<Line> ReadLines(const std::string& path);

}  // namespace content::figures
