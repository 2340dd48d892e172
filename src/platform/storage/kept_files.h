// kept_files.h
// Files that nobody could replace: who a player is, and what he has. Each lies there twice, the
// newest version and the one before it as "NAME.before", and ends with a digest of what it says, so
// that it is noticed when it is damaged. Whoever edits one by hand takes that last line away.
//
//   KeptFiles files(folder);
//   files.Read("guilds.json", [&](std::string_view text) { return Understand(text); });
//   files.Write({{"guilds.json", book}, {"players/7.json", record}});  // both or none
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/storage/folder.h"

namespace platform::storage {

class KeptFiles {
 public:
  struct File {
    std::string path;
    std::string bytes;
    // Also the version before says this: what is written once, or must not go back.
    bool twice = false;
  };
  // Takes the bytes of a file; false when they make no sense, or something stands behind them.
  using Take = std::function<bool(std::string_view bytes)>;

  explicit KeptFiles(Folder folder) : folder_(std::move(folder)) {}

  enum class Found { Whole, Nothing, Damaged };
  // Takes the newest version that is whole, and mends the other one. A damaged one is put aside;
  // when both are, they lie as they are until somebody begins anew. Throws while the device gives
  // no file to anybody.
  Found Read(const std::string& path, const Take& take);
  // All or none; false when it was none.
  bool Write(const std::vector<File>& files);
  // All that lies there moves to "NAME.damaged", "NAME.damaged2" …: somebody may still mend it.
  void PutAside(const std::string& path);
  // Every version goes. False when one stays.
  bool Remove(const std::string& path);

 private:
  struct Version;
  Version Look(const std::string& path) const;
  void PutAside(const std::string& path, const std::string& version);

  Folder folder_;
};

}  // namespace platform::storage
