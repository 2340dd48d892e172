#include "platform/storage/new_files.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <mutex>
#include <ranges>
#include <set>

#include "base/codec/json.h"
#include "platform/storage/open_file.h"

namespace platform::storage {
namespace {

namespace fs = std::filesystem;

// Files grow under the names "PID-START-NUMBER". The start tells this process from a dead one that
// had the same number, as in a container, where each start gets the same. Whether a process of that
// number runs says nothing: by now it may be another one, and a folder has one program at a time.
std::string OurNames() {
  static const auto start = std::chrono::system_clock::now().time_since_epoch().count();
  return std::to_string(getpid()) + "-" + std::to_string(start) + "-";
}

std::string NameForNew() {
  static std::atomic<unsigned> number{0};
  return OurNames() + std::to_string(++number);
}

// The list of moves that are decided, while they are made: [[from, to, place of the old file], …].
constexpr std::string_view kMoves = ".moves";

// Lists of moves that are still to be made: the disk did not let us, or a killed program left them.
struct Unfinished {
  std::mutex lock;
  std::set<std::string> lists;  // their places
};
Unfinished& Waiting() {
  static Unfinished waiting;
  return waiting;
}

bool Sync(const std::string& place) {
  OpenFile file(place, O_RDONLY);
  return file && file.Sync();
}

bool Rename(const std::string& from, const std::string& to) {
  return rename(from.c_str(), to.c_str()) == 0;
}

}  // namespace

NewFiles::~NewFiles() {
  for (const File& file : files_) unlink(file.fresh.c_str());
}

bool NewFiles::Add(std::string_view path, std::span<const std::uint8_t> bytes,
                   std::string_view before) {
  const fs::path target = folder_.Resolve(path);
  if (target.empty() || target == folder_.place()) return false;
  std::error_code error;
  const fs::path workshop = fs::path(folder_.place()) / kUnfinished;
  fs::create_directories(workshop, error);
  fs::create_directories(target.parent_path(), error);

  files_.push_back({.fresh = workshop / NameForNew(),
                    .target = target,
                    .before = before.empty() ? "" : folder_.Resolve(before)});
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
  for (const File& file : files_) all = file.safe && Rename(file.fresh, file.target) && all;
  return SyncTargets(files_) && all;
}

bool NewFiles::SyncTargets(const std::vector<File>& files) {
  std::set<std::string> folders;
  for (const File& file : files) folders.insert(fs::path(file.target).parent_path());
  bool all = true;
  for (const std::string& folder : folders) all = Sync(folder) && all;
  return all;
}

// ---- All or none

bool NewFiles::File::Move() {
  kept = !before.empty() && Rename(target, before);
  return moved = Rename(fresh, target);
}

bool NewFiles::File::TakeBack() {
  if (moved) moved = !Rename(target, fresh);
  if (!moved && kept) kept = !Rename(before, target);
  return !moved && !kept;
}

// The place of the list; "" when it cannot be written. From this moment on the moves are decided.
std::string NewFiles::WriteMoves() {
  const auto inside = [this](const std::string& place) {
    return place.substr(std::min(place.size(), folder_.place().size() + 1));
  };
  base::Value moves = base::Value::List();
  for (const File& file : files_) {
    moves.Push(base::Value::List({inside(file.fresh), inside(file.target), inside(file.before)}));
  }
  const std::string text = base::WriteJson(moves).value();
  const fs::path workshop = fs::path(folder_.place()) / kUnfinished;
  const std::string draft = workshop / NameForNew(), list = draft + std::string(kMoves);
  {
    OpenFile file(draft, O_WRONLY | O_CREAT | O_EXCL);
    if (!file || !file.WriteAll(base::Bytes(text).span()) || !file.Sync() || !Rename(draft, list)) {
      unlink(draft.c_str());
      return "";
    }
  }
  return Sync(workshop) || unlink(list.c_str()) != 0 ? list : "";
}

bool NewFiles::PlaceTogether() {
  for (const File& file : files_) {
    if (!Sync(file.fresh)) return false;
  }
  const std::string moves = files_.size() > 1 ? WriteMoves() : "";
  if (files_.size() > 1 && moves.empty()) return false;
  if (std::ranges::all_of(files_, &File::Move)) {
    if (SyncTargets(files_) && !moves.empty()) unlink(moves.c_str());
    return true;
  }
  bool isBack = true;
  for (File& file : std::views::reverse(files_)) isBack = file.TakeBack() && isBack;
  // Of a single one the old version is whole at least, in one of its two places.
  if (moves.empty() || (isBack && unlink(moves.c_str()) == 0)) return SyncTargets(files_), false;
  const std::lock_guard hold(Waiting().lock);
  Waiting().lists.insert(moves);
  files_.clear();
  return true;
}

// What is not there any more has moved already.
bool NewFiles::Finish(const Folder& folder, const std::string& list) {
  const auto text = ReadPlace(list);
  if (!text) return false;
  const base::Value moves = base::ParseJson(text->view());
  std::vector<File> files;
  for (const base::Value& move : moves.items()) {
    const auto place = [&](int part) {
      return move[part].text().empty() ? "" : folder.Resolve(move[part].text());
    };
    File file{.fresh = place(0), .target = place(1), .before = place(2)};
    std::error_code error;
    const bool waits = fs::exists(file.fresh, error);
    if (error) return false;
    if (!waits || file.target.empty()) continue;
    fs::create_directories(fs::path(file.target).parent_path(), error);  // it may be gone by now
    if (!file.Move()) return false;
    files.push_back(std::move(file));
  }
  return SyncTargets(files) && unlink(list.c_str()) == 0;
}

bool NewFiles::FinishMoves(const Folder& folder) {
  const std::lock_guard hold(Waiting().lock);
  const auto isOurs = [&](const std::string& list) {
    return list.starts_with(folder.place() + "/");
  };
  std::erase_if(Waiting().lists,
                [&](const std::string& list) { return isOurs(list) && Finish(folder, list); });
  return std::ranges::none_of(Waiting().lists, isOurs);
}

bool NewFiles::TidyUp(const Folder& folder) {
  std::vector<fs::path> left;
  std::error_code error;
  for (const auto& entry : fs::directory_iterator(fs::path(folder.place()) / kUnfinished, error)) {
    if (!entry.path().filename().string().starts_with(OurNames())) left.push_back(entry.path());
  }
  for (const fs::path& file : left) {
    const std::lock_guard hold(Waiting().lock);
    if (file.extension() == kMoves) Waiting().lists.insert(file);
  }
  if (!FinishMoves(folder)) return false;
  for (const fs::path& file : left) fs::remove(file, error);
  return true;
}

}  // namespace platform::storage
