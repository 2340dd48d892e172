#include "platform/storage/new_files.h"

#include <atomic>
#include <cstdio>
#include <filesystem>
#include <set>

#include "platform/storage/open_file.h"

namespace platform::storage {
namespace {

namespace fs = std::filesystem;

// "PID-NUMBER": no two writers share a name, and those of a dead process can be told.
std::string NameForNew() {
  static std::atomic<unsigned> number{0};
  return std::to_string(getpid()) + "-" + std::to_string(++number);
}

bool Sync(const std::string& place) {
  OpenFile file(place, O_RDONLY);
  return file && file.Sync();
}

}  // namespace

NewFiles::~NewFiles() {
  for (const File& file : files_) unlink(file.fresh.c_str());
}

bool NewFiles::Add(std::string_view path, std::span<const std::uint8_t> bytes) {
  const fs::path target = folder_.Resolve(path);
  if (target.empty() || target == folder_.place()) return false;
  std::error_code error;
  const fs::path workshop = fs::path(folder_.place()) / kUnfinished;
  fs::create_directories(workshop, error);
  fs::create_directories(target.parent_path(), error);

  files_.push_back({workshop / NameForNew(), target});
  OpenFile file(files_.back().fresh, O_WRONLY | O_CREAT | O_EXCL);
  if (file && file.WriteAll(bytes)) {
    file.BeginSync();
    return true;
  }
  unlink(files_.back().fresh.c_str());
  files_.pop_back();
  return false;
}

bool NewFiles::Place() {
  for (File& file : files_) file.safe = Sync(file.fresh);
  bool all = true;
  std::set<std::string> folders;
  for (const File& file : files_) {
    all = file.safe && rename(file.fresh.c_str(), file.target.c_str()) == 0 && all;
    folders.insert(fs::path(file.target).parent_path());
  }
  for (const std::string& folder : folders) all = Sync(folder) && all;
  return all;
}

}  // namespace platform::storage
