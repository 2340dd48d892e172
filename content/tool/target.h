// target.h
// The folder that the content is built into. What is made from unchanged sources is not made again,
// and what was made once and is not any more is removed at the end.
#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "base/value/value.h"
#include "platform/storage/folder.h"

namespace content {

using platform::storage::Folder;

class Target {
 public:
  Target(const Folder& sources, Folder& folder);
  ~Target();

  // Runs `make` when one of the sources, or `how`, is another one than last time. It writes exactly
  // the files named in `files`.
  void Make(const std::vector<std::string>& files, const std::vector<std::string>& sources,
            const std::string& how, const std::function<void()>& make);
  void Copy(const std::string& source, const std::string& file);
  // A file whose text is at hand anyway.
  void MakeText(const std::string& file, const std::string& text);
  // What was made so far in a folder or under that name.
  std::vector<std::string> MadeAt(const std::string& place) const;
  // For `make` above.
  void Write(const std::string& file, std::string_view bytes);

  // Removes what only earlier builds made and remembers what there is now.
  void Finish();
  int made() const { return made_; }

 private:
  bool Put(const std::string& file, std::string_view bytes);
  bool Remember(bool withDigests);
  void RemoveWithFolders(std::string place);
  std::string DigestOf(const std::vector<std::string>& sources, const std::string& how) const;

  const Folder& sources_;
  Folder& folder_;
  const std::string tool_;
  base::Value before_;  // file: digest of what it was made from
  base::Value now_ = base::Value::Record();
  int made_ = 0;
  bool isBegun_ = false;
};

// All files below a folder, with their paths.
std::vector<std::string> FilesBelow(const Folder& folder, const std::string& path);

}  // namespace content
