// record_store.h
// One tree of plain values that outlives the program: settings, marks, the players of this device.
// It is live in memory; whoever changes it calls `Flush` afterwards.
//
//   store.root().Set("volume", 0.5);
//   store.Flush();
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "base/time/time.h"
#include "base/value/value.h"
#include "platform/storage/folder.h"

namespace platform::storage {

class RecordStore {
 public:
  // Reads "NAME.json" of the folder (`KeptFiles`). When no version of it is whole, the store begins
  // empty.
  RecordStore(base::Time& time, Folder folder, std::string_view name);
  // Writes what waits.
  ~RecordStore();

  // A record; none when the folder cannot be used, and then nothing here does anything.
  base::Value root() const { return root_; }

  // Saves the tree as it is at the next frame, so several calls in one frame write once. The file
  // is written beside the frames; when that fails, the data stays here for the next time.
  void Flush();
  // Forgets everything, on the device too.
  void Clear();

 private:
  class Writer;
  void Save();

  base::Time& time_;
  base::Value root_;
  std::shared_ptr<Writer> writer_;
  base::Handle<> waiting_;
  int changes_ = 0;  // calls of Flush and Clear so far
};

}  // namespace platform::storage
