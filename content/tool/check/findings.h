// findings.h
// What is wrong in finished files, told with the lines of the sources that they were made from.
#pragma once

#include <string>
#include <vector>

#include "content/tool/sources/slip.h"

namespace content {

class Findings {
 public:
  explicit Findings(const platform::storage::Folder& sources) : sources_(sources) {}

  // What follows is about this finished file: "res/world/role/grunt/data".
  void In(const std::string& file);
  // Each line is told once.
  void Want(bool isRight, const Slip& slip);

  const std::vector<std::string>& lines() const { return lines_; }

 private:
  const platform::storage::Folder& sources_;
  std::string file_, source_;
  std::vector<std::string> lines_;
};

}  // namespace content
