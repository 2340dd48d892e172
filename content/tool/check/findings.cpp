#include "content/tool/check/findings.h"

#include <algorithm>

namespace content {

void Findings::In(const std::string& file) {
  const std::string world = file.starts_with("res/") ? file.substr(4) + ".json" : "";
  file_ = file;
  source_ = "";
  for (const std::string& source : {world, file, "files/" + file}) {
    if (source_.empty() && sources_.Exists(source)) source_ = source;
  }
}

void Findings::Want(bool isRight, const Slip& slip) {
  if (isRight) return;
  std::string line = source_.empty() ? file_ + ": " + slip.what() : Tell(sources_, source_, slip);
  if (std::find(lines_.begin(), lines_.end(), line) == lines_.end()) {
    lines_.push_back(std::move(line));
  }
}

}  // namespace content
