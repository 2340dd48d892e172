// files.h
// The program's files. A relative path is looked up in the storage folder first and then among the
// shipped files, so a downloaded file replaces the shipped one.
//
//   files.Read("res/cfg/language.cfg");
//   files.storage().Write("res/cfg/serverList.cfg", bytes);
#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "base/events/callback.h"
#include "base/life/scope.h"
#include "base/text/bytes.h"
#include "base/time/time.h"
#include "platform/storage/folder.h"

namespace platform::storage {

class Files {
 public:
  struct Places {
    std::string application;  // "../content" from the program; SAFEHOUSE_CONTENT overrides it
    std::string storage;      // "$XDG_DATA_HOME/safehouse"; SAFEHOUSE_STORAGE overrides it
  };
  static Places UsualPlaces();

  explicit Files(base::Time& time, Places places = UsualPlaces());

  // What ships with the program: only read.
  const Folder& application() const { return application_; }
  // Everything downloaded, cached and saved.
  Folder& storage() { return storage_; }
  const Folder& storage() const { return storage_; }

  // All calls take a relative path or a file address ("file:///…"); what lies outside both folders
  // is missing unless the player chose it.

  // The address of what a reader of `path` gets, or "" when it is missing.
  std::string Find(std::string_view path) const;
  bool Exists(std::string_view path) const { return !Find(path).empty(); }
  // As `Find`, but the path itself when it is missing here: it may be the address of a server.
  std::string Address(std::string_view path) const;
  // Inside the call; null when missing or unreadable.
  base::Ref<base::Bytes> Read(std::string_view path) const;
  // The same beside the frames.
  base::Handle<> ReadAsync(std::string_view path, base::Callback<base::Ref<base::Bytes>> answer);
  // Writes into the storage folder beside the frames, since a busy disk may take its time. Leave
  // the bytes alone until the answer, which is false when they could not be written.
  base::Handle<> WriteAsync(std::string_view path, base::Ref<base::Bytes> bytes,
                            base::Callback<bool> answer = {});

  // Bytes, of a folder those of all files below it; 0 when missing.
  std::uint64_t Size(std::string_view path) const;

  // Nobody can use this download: it moves to "NAME.damaged", so that it is fetched anew, and until
  // then the shipped one counts, also where nothing can be moved.
  void PutAside(std::string_view path);

  // The player chose this file in the system's dialog: it may be read from now on, by the address
  // that this gives.
  std::string Allow(std::string_view place);

 private:
  base::Time& time_;
  Folder application_;
  Folder storage_;
  std::vector<std::string> allowed_;            // addresses
  std::set<std::string, std::less<>> damaged_;  // downloads that have to stay where they are
};

}  // namespace platform::storage
