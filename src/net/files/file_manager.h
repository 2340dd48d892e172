// file_manager.h
// Whole files by callbacks, for screens that wait for several at once. Who can read inside the call
// takes `platform::storage::Files` itself.
//
//   files.readFileListLocal({"res/a.cfg", "res/b.cfg"}, [](bool all, const Value& files) {
//     files["res/a.cfg"]["value"].bytes();
//   });
#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "base/events/callback.h"
#include "base/life/scope.h"
#include "base/value/value.h"
#include "platform/storage/files.h"

namespace net {

// Where a relative path lies. A file address needs none.
enum class Directory { None, Storage, Application };

class FileManager : public base::Counted {
 public:
  using Path = const std::string&;
  using Ok = base::Callback<Path, const base::Ref<base::Bytes>&>;  // the bytes read or written
  using Err = base::Callback<Path>;

  explicit FileManager(platform::storage::Files& files) : files_(files) {}

  // In the storage folder, else among the shipped files.
  bool IsExistsLocal(Path path) const { return files_.Exists(path); }
  bool IsExists(Path path, Directory directory = Directory::None) const;
  std::uint64_t GetFileSize(Path path, Directory directory = Directory::None) const;
  // The address of what `IsExistsLocal` finds; else the path unchanged.
  std::string getUrlNativePath(Path path) const { return files_.Address(path); }
  // Folders too; true also when nothing was there.
  bool dltFile(Path path);

  // One of the two callbacks follows: inside the call when the file is missing or `async` is false.
  // False, and no callback, when one of the arguments is missing.
  bool readFile(Path path, Ok ok, Err err, Directory directory = Directory::Storage,
                bool async = true);
  bool readFileLocal(Path path, Ok ok, Err err, bool async = true);
  // Into the storage folder, inside the call.
  bool writeFile(Path path, Ok ok, Err err, const base::Ref<base::Bytes>& bytes);

  // Reads several local files and answers once: whether all are there, and a record
  // {path: {state: 1, value: bytes or none}}. Lists are read one after another.
  using ListCall = base::Callback<bool, const base::Value&>;
  void readFileListLocal(std::vector<std::string> pathList, ListCall callback, bool async = true);

  // The player chooses a file, which is then read. Nothing follows when the player does not.
  void BrowseForOpenFile(Ok ok, Err err);
  // The system's dialog; gives the path of the device or nothing.
  std::function<void(std::function<void(std::optional<std::string>)>)> ChooseFile;

 private:
  struct Batch {
    std::vector<std::string> pathList;
    ListCall callback;
    bool async;
  };
  std::string Address(Path path, Directory directory) const;
  void Read(Path path, const std::string& address, const Ok& ok, const Err& err, bool async);
  void RunBatch();

  platform::storage::Files& files_;
  base::Scope reads_;
  std::deque<Batch> batches_;  // the first one runs
};

}  // namespace net
