#include "platform/storage/new_files.h"

#include <signal.h>

#include <atomic>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <set>

#include "platform/storage/open_file.h"

namespace platform::storage {
namespace {

namespace fs = std::filesystem;

// Files grow under the names "PID-START-NUMBER". The start tells this process from a dead one that
// had the same number, as in a container, where each start gets the same.
std::string OurNames() {
  static const auto start = std::chrono::system_clock::now().time_since_epoch().count();
  return std::to_string(getpid()) + "-" + std::to_string(start) + "-";
}

std::string NameForNew() {
  static std::atomic<unsigned> number{0};
  return OurNames() + std::to_string(++number);
}

bool Sync(const std::string& place) {
  OpenFile file(place, O_RDONLY);
  return file && file.Sync();
}

}  // namespace

bool NewFiles::IsGrowing(const std::string& name) {
  const int process = std::atoi(name.c_str());
  if (process == getpid()) return name.starts_with(OurNames());
  return process > 0 && (kill(process, 0) == 0 || errno == EPERM);
}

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
