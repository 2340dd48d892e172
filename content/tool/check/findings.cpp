#include "content/tool/check/findings.h"

#include <fmt/format.h>

#include <algorithm>

namespace content {

namespace {

// The word that a slip is about stands in quotes, or at its end.
std::string WordOf(const std::string& slip) {
  const std::size_t quote = slip.find('"');
  return quote == slip.npos ? slip.substr(slip.rfind(' ') + 1)
                            : slip.substr(quote + 1, slip.find('"', quote + 1) - quote - 1);
}

}  // namespace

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
  Add(source_.empty() ? file_ + ": " + slip.what() : Tell(sources_, source_, slip));
}

void Findings::At(const std::vector<std::string>& way, const std::string& slip) {
  told_.insert({file_, way});
  const std::string place = places_.Find(source_, way);
  if (place.empty()) return Want(false, {slip, WordOf(slip)});  // a script
  const std::string line = fmt::format("{}/{}: {}", sources_.place(), place, slip);
  const bool isShared = !place.starts_with(source_ + ":");
  if (isShared && !shared_.insert(line).second) return;  // many may be like that piece
  Add(isShared ? fmt::format("{} (in {})", line, source_) : line);
}

void Findings::Line(const std::string& source, int line, const std::string& slip) {
  Add(fmt::format("{}/{}:{}: {}", sources_.place(), source, line, slip));
}

void Findings::Add(std::string line) {
  if (std::find(lines_.begin(), lines_.end(), line) == lines_.end())
    lines_.push_back(std::move(line));
}

}  // namespace content
