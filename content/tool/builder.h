// builder.h
// One build, step by step.
#pragma once

#include "base/value.h"
#include "content/tool/target.h"

namespace content {

class Builder {
 public:
  Builder(const std::string& sources, const std::string& target);
  int Run();

 private:
  void Files();
  void Sheets();
  void Library();
  void Objects();
  void Tables();
  void Lists();
  void Packs();
  void Constants();

  base::Value ReadJson(const std::string& source) const;  // throws with line and column

  Folder sources_, folder_;
  Target target_;
  base::Value plan_;
};

}  // namespace content
