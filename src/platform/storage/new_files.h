// new_files.h
// Files that are written now and take their places together. The disk then confirms them together,
// which is much quicker than one after another.
//
//   NewFiles files(storage);
//   for (const Entry& entry : pack) files.Add(entry.path, entry.bytes);
//   files.Place();
//
// What must not get lost goes through `KeptFiles`, which places all or none.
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
  // Makes the moves that are decided and not made yet. False while the disk does not let us: what
  // lies in the folder is then partly older than what somebody was told.
  static bool FinishMoves(const Folder& folder);
  // The same for those that a killed program has left; what it had not decided goes.
  static bool TidyUp(const Folder& folder);

  explicit NewFiles(Folder& folder) : folder_(folder) {}
  // What was not placed is gone again.
  ~NewFiles();
  NewFiles(const NewFiles&) = delete;
  NewFiles& operator=(const NewFiles&) = delete;

  // False when the path leads out or the disk is full; the other files go on. An old file moves to
  // `before`, when that is given and the files are placed together.
  bool Add(std::string_view path, std::span<const std::uint8_t> bytes,
           std::string_view before = "");
  // Replaces each old file when the new ones are safe on the disk. False when one could not be.
  bool Place();
  // All or none, also when the program is killed meanwhile. What cannot be taken back whole counts
  // as done: it is brought to its end before anybody reads or writes `KeptFiles` here again.
  bool PlaceTogether();

 private:
  struct File {
    std::string fresh;   // where it grows
    std::string target;  // where it belongs
    std::string before;  // where the old one goes; "": away
    bool safe = false;   // on the disk
    bool kept = false;   // the old one lies at `before`
    bool moved = false;

    bool Move();
    bool TakeBack();  // true when all is as it was
  };

  std::string WriteMoves();
  static bool Finish(const Folder& folder, const std::string& list);
  static bool SyncTargets(const std::vector<File>& files);

  Folder& folder_;
  std::vector<File> files_;
};

}  // namespace platform::storage
