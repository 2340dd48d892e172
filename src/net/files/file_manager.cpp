#include "net/files/file_manager.h"

#include "base/events/guarded.h"

namespace net {

using base::Bytes;
using base::Ref;
using base::Value;

std::string FileManager::Address(Path path, Directory directory) const {
  if (path.starts_with("file:")) return path;
  switch (directory) {
    case Directory::Storage:
      return files_.storage().Url(path);
    case Directory::Application:
      return files_.application().Url(path);
    case Directory::None:
      break;
  }
  return "";
}

bool FileManager::IsExists(Path path, Directory directory) const {
  return files_.Exists(Address(path, directory));
}

std::uint64_t FileManager::GetFileSize(Path path, Directory directory) const {
  return files_.Size(Address(path, directory));
}

bool FileManager::dltFile(Path path) { return files_.storage().Remove(path); }

bool FileManager::readFile(Path path, Ok ok, Err err, Directory directory, bool async) {
  if (path.empty() || !ok || !err) return false;
  Read(path, Address(path, directory), ok, err, async);
  return true;
}

bool FileManager::readFileLocal(Path path, Ok ok, Err err, bool async) {
  if (path.empty() || !ok || !err) return false;
  Read(path, files_.Find(path), ok, err, async);
  return true;
}

void FileManager::Read(Path path, const std::string& address, const Ok& ok, const Err& err,
                       bool async) {
  const auto answer = [path, ok, err](const Ref<Bytes>& bytes) {
    base::Guarded("file " + path, [&] { bytes ? ok(path, bytes) : err(path); });
  };
  if (!files_.Exists(address)) return answer(nullptr);
  if (!async) return answer(files_.Read(address));
  reads_.Own(files_.ReadAsync(address, answer));
}

bool FileManager::writeFile(Path path, Ok ok, Err err, const Ref<Bytes>& bytes) {
  if (path.empty() || !ok || !err || !bytes) return false;
  const bool written = files_.storage().Write(path, bytes->span());
  base::Guarded("file " + path, [&] { written ? ok(path, bytes) : err(path); });
  return true;
}

void FileManager::readFileListLocal(std::vector<std::string> pathList, ListCall callback,
                                    bool async) {
  if (pathList.empty() || !callback) return;
  batches_.push_back({std::move(pathList), std::move(callback), async});
  if (batches_.size() == 1) RunBatch();
}

void FileManager::RunBatch() {
  const Batch& batch = batches_.front();
  Value data = Value::Record();
  for (const std::string& path : batch.pathList) data.Set(path, Value::Record({{"state", 0}}));

  const auto left = std::make_shared<std::size_t>(data.size());
  const auto all = std::make_shared<bool>(true);
  const auto report = [this, data, left, all](Path path, const Ref<Bytes>& bytes) {
    Value entry = data[path];
    entry.Set("state", 1);
    if (bytes) entry.Set("value", bytes);
    *all = *all && bytes;
    if (--*left > 0) return;
    base::Guarded("list of files", [&] { batches_.front().callback(*all, data); });
    batches_.pop_front();
    if (!batches_.empty()) RunBatch();
  };
  const bool async = batch.async;
  for (const std::string& path : data.keys()) {
    Read(
        path, files_.Find(path), report, [report](Path path) { report(path, nullptr); }, async);
  }
}

void FileManager::BrowseForOpenFile(Ok ok, Err err) {
  if (!ChooseFile) return;
  const base::Weak<FileManager> self(this);
  ChooseFile([self, ok, err](std::optional<std::string> place) {
    if (place && self) self->readFile(self->files_.Allow(*place), ok, err, Directory::None);
  });
}

}  // namespace net
