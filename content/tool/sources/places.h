// places.h
// Where the values of a finished file were written: the source and its line, or those of the shared
// piece that brought them.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "base/value/value.h"
#include "platform/storage/folder.h"

namespace content {

using platform::storage::Folder;

class Places {
 public:
  Places(const Folder& sources, const Folder& target) : sources_(sources), target_(target) {}

  // "world/pieces/levels.json:12" for a way through the file that was made from this source; what
  // is missing stands where its record begins. "": nobody knows.
  std::string Find(const std::string& source, const std::vector<std::string>& way);

 private:
  const base::Value& Marked(const std::string& source);
  base::Value Read(const std::string& source) const;
  base::Value Expanded(const std::string& source);
  int FramesOf(const std::string& model, const std::string& action) const;

  const Folder& sources_;
  const Folder& target_;
  base::Value pieces_;
  std::map<std::string, base::Value> marked_;  // by source
};

// The same JSON text, in which each record also has, under "@", the places of its keys and of
// itself
// (""). It may be expanded: what is laid over something else brings its places along.
std::string WithPlaces(std::string_view json, const std::string& file);

}  // namespace content
