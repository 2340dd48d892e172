/*
 * Keeps a tree of values in memory and saves it as JSON beside the frames. Flush books one Save
 * for the next frame; Save turns the tree into text there, and a worker hands that text to the
 * Writer. The Writer is shared with those tasks, so it outlives the store while one still runs.
 * Numbers from changes_ put the saves, Clear and the destructor's last write in order.
 */
#include "platform/storage/record_store.h"

#include <mutex>

#include "base/codec/json.h"
#include "base/events/guarded.h"
#include "platform/storage/kept_files.h"

namespace platform::storage {

// The file on the device. Safe on all threads.
class RecordStore::Writer {
 public:
  Writer(Folder folder, std::string_view name)
      : files_(std::move(folder)), file_(std::string(name) + ".json") {}

  base::Value Read() {
    base::Value record;
    const auto take = [&](std::string_view text) {
      record = base::ParseJson(text);
      saved_ = text;
      return record.isRecord();
    };
    const KeptFiles::Found found = files_.Read(file_, take);
    if (found == KeptFiles::Found::Whole) return record;
    if (found == KeptFiles::Found::Damaged) files_.PutAside(file_);
    saved_.clear();
    return base::Value::Record();
  }

  // Texts are numbered, since one written at the exit may overtake one that still waits.
  void Write(std::string text, int number) {
    const std::lock_guard lock(mutex_);
    if (number <= number_) return;
    number_ = number;
    if (text == saved_) return;
    if (!files_.Write({{file_, text}})) {
      return base::ReportError("record store", file_ + " could not be saved");
    }
    // Set after success alone: after a failure saved_ still holds the older text, so the next save
    // tries the same text again.
    saved_ = std::move(text);
  }

  void Clear(int number) {
    const std::lock_guard lock(mutex_);
    // A save numbered 5 may still wait on a worker; with 6 set here, Write drops it and the
    // cleared file does not come back.
    number_ = number;
    saved_.clear();
    files_.Remove(file_);
  }

 private:
  KeptFiles files_;
  const std::string file_;
  std::mutex mutex_;
  std::string saved_;  // the text on the device
  int number_ = 0;
};

RecordStore::RecordStore(base::Time& time, Folder folder, std::string_view name)
    : time_(time), writer_(std::make_shared<Writer>(folder, name)) {
  if (folder.Prepare()) {
    root_ = writer_->Read();
  } else {
    base::ReportError("record store", folder.place() + " cannot be written: nothing is kept");
  }
}

RecordStore::~RecordStore() {
  waiting_.Cancel();
  if (!root_.isRecord()) return;
  if (const auto text = base::WriteJson(root_)) writer_->Write(*text, ++changes_);
}

void RecordStore::Flush() {
  if (!root_.isRecord() || waiting_.active()) return;
  ++changes_;
  waiting_ = time_.frames.AfterFrames(1, [this] { Save(); });
}

void RecordStore::Save() {
  auto text = base::WriteJson(root_);
  if (!text) return base::ReportError("record store", "the record contains itself");
  // The task gets the finished text and no part of the tree, which may change while the worker
  // writes.
  time_.workers.Run([writer = writer_, text = std::move(*text),
                     number = changes_] { writer->Write(text, number); },
                    [] {});
}

void RecordStore::Clear() {
  if (!root_.isRecord()) return;
  waiting_.Cancel();
  root_.Clear();
  writer_->Clear(++changes_);
}

}  // namespace platform::storage
