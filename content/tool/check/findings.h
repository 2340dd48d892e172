// findings.h
// What is wrong in finished files, told with the lines of the sources that they were made from.
#pragma once

#include <set>
#include <string>
#include <vector>

#include "content/tool/sources/places.h"
#include "content/tool/sources/slip.h"

namespace content {

class Findings {
 public:
  Findings(const platform::storage::Folder& sources, const platform::storage::Folder& target)
      : sources_(sources), places_(sources, target) {}

  // What follows is about this finished file: "res/world/role/grunt/data".
  void In(const std::string& file);
  // Not by the tool itself.
  bool isWritten() const { return !source_.empty(); }
  // Each line is told once.
  void Want(bool isRight, const Slip& slip);
  // What stands there is wrong; the way leads to it from the top of the file.
  void At(const std::vector<std::string>& way, const std::string& slip);
  // Whether something has been told of that place already.
  bool IsTold(const std::vector<std::string>& way) const { return told_.contains({file_, way}); }
  // In a source, counted from 1.
  void Line(const std::string& source, int line, const std::string& slip);

  const std::vector<std::string>& lines() const { return lines_; }

 private:
  void Add(std::string line);

  const platform::storage::Folder& sources_;
  Places places_;
  std::string file_, source_;
  std::vector<std::string> lines_;
  std::set<std::string> shared_;  // slips of pieces that have been told
  std::set<std::pair<std::string, std::vector<std::string>>> told_;  // by file
};

}  // namespace content
