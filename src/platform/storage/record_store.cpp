#include "platform/storage/record_store.h"

#include <mutex>

#include "base/codec/json.h"
#include "base/events/guarded.h"

namespace platform::storage {
namespace {

base::Value ReadRecord(const Folder& folder, const std::string& name, std::string& text) {
  const auto bytes = folder.Read(name);
  base::Value record = bytes ? base::ParseJson(bytes->view()) : base::Value();
  if (record.isRecord()) text = bytes->view();
  return record;
}

}  // namespace

// The two files on the device, the newest text and the one before it. Safe on all threads.
class RecordStore::Writer {
 public:
  Writer(Folder folder, std::string_view name)
      : folder_(std::move(folder)),
        newest_(std::string(name) + ".json"),
        before_(newest_ + ".before") {}

  base::Value Read() {
    base::Value record = ReadRecord(folder_, newest_, saved_);
    if (record.isRecord()) return record;
    record = ReadRecord(folder_, before_, saved_);
    return record.isRecord() ? record : base::Value::Record();
  }

  // Texts are numbered, since one written at the exit may overtake one that still waits.
  void Write(std::string text, int number) {
    const std::lock_guard lock(mutex_);
    if (number <= number_) return;
    number_ = number;
    if (text == saved_) return;
    if (!saved_.empty() && !folder_.Write(before_, saved_)) return Complain();
    if (!folder_.Write(newest_, text)) return Complain();
    saved_ = std::move(text);
  }

  void Clear(int number) {
    const std::lock_guard lock(mutex_);
    number_ = number;
    saved_.clear();
    folder_.Remove(newest_);
    folder_.Remove(before_);
  }

 private:
  void Complain() { base::ReportError("record store", newest_ + " could not be saved"); }

  Folder folder_;
  const std::string newest_;
  const std::string before_;
  std::mutex mutex_;
  std::string saved_;  // the last text known to be good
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
