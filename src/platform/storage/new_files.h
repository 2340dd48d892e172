// new_files.h
// Files that are written now and take their places together. The disk then confirms them together,
// which is much quicker than one after another.
//
//   NewFiles files(storage);
//   for (const Entry& entry : pack) files.Add(entry.path, entry.bytes);
//   files.Place();
#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/storage/folder.h"

namespace platform::storage {

class NewFiles {
 public:
  // In the folder; what lies here grows, or is left of a program that was killed.
  static constexpr std::string_view kUnfinished = ".unfinished";
  // Whether a running program writes the file of that name there.
  static bool IsGrowing(const std::string& name);

  explicit NewFiles(Folder& folder) : folder_(folder) {}
  // What was not placed is gone again.
  ~NewFiles();
  NewFiles(const NewFiles&) = delete;
  NewFiles& operator=(const NewFiles&) = delete;

  // False when the path leads out or the disk is full; the other files go on.
  bool Add(std::string_view path, std::span<const std::uint8_t> bytes);
  // Replaces each old file when the new ones are safe on the disk. False when one could not be.
  bool Place();

 private:
  struct File {
    std::string fresh;   // where it grows
    std::string target;  // where it belongs
    bool safe = false;   // on the disk
  };

  Folder& folder_;
  std::vector<File> files_;
};

}  // namespace platform::storage
