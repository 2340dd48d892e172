#include "platform/storage/new_files.h"

#include <atomic>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <set>

#include "base/codec/json.h"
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

// The list of moves that are decided, while they are made: [[from, to, place of the old file], …].
constexpr std::string_view kMoves = ".moves";

bool Sync(const std::string& place) {
  OpenFile file(place, O_RDONLY);
  return file && file.Sync();
}

bool Rename(const std::string& from, const std::string& to) {
  return rename(from.c_str(), to.c_str()) == 0;
}

}  // namespace

// A folder has one program at a time. Whether a process of that number runs says nothing: by now it
// may be another one.
bool NewFiles::IsGrowing(const std::string& name) { return name.starts_with(OurNames()); }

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
  return SyncTargets() && all;
}

bool NewFiles::SyncTargets() const {
  std::set<std::string> folders;
  for (const File& file : files_) folders.insert(fs::path(file.target).parent_path());
  bool all = true;
  for (const std::string& folder : folders) all = Sync(folder) && all;
  return all;
}

// ---- All or none

bool NewFiles::File::Move() {
  kept = !before.empty() && Rename(target, before);
  if (Rename(fresh, target)) return true;
  if (kept) Rename(before, target);
  return false;
}

void NewFiles::File::TakeBack() const {
  Rename(target, fresh);
  if (kept) Rename(before, target);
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
    if (file && file.WriteAll(base::Bytes(text).span()) && file.Sync() && Rename(draft, list) &&
        Sync(workshop)) {
      return list;
    }
  }
  unlink(draft.c_str());
  unlink(list.c_str());
  return "";
}

bool NewFiles::PlaceTogether() {
  for (const File& file : files_) {
    if (!Sync(file.fresh)) return false;
  }
  const std::string moves = files_.size() > 1 ? WriteMoves() : "";
  if (files_.size() > 1 && moves.empty()) return false;
  std::size_t moved = 0;
  while (moved < files_.size() && files_[moved].Move()) ++moved;
  const bool all = moved == files_.size();
  while (!all && moved > 0) files_[--moved].TakeBack();
  SyncTargets();
  if (!moves.empty()) unlink(moves.c_str());
  return all;
}

void NewFiles::FinishMoves(Folder& folder) {
  const fs::path workshop = fs::path(folder.place()) / kUnfinished;
  std::error_code error;
  for (const auto& entry : fs::directory_iterator(workshop, error)) {
    const std::string name = entry.path().filename();
    if (!name.ends_with(kMoves) || IsGrowing(name)) continue;
    const auto text = ReadPlace(entry.path());
    const base::Value moves = text ? base::ParseJson(text->view()) : base::Value();
    NewFiles files(folder);
    for (const base::Value& move : moves.items()) {
      const auto place = [&](int part) {
        return move[part].text().empty() ? "" : folder.Resolve(move[part].text());
      };
      File file{.fresh = place(0), .target = place(1), .before = place(2)};
      if (file.fresh.empty() || file.target.empty() || !fs::exists(file.fresh, error)) continue;
      file.Move();
      files.files_.push_back(file);
    }
    files.SyncTargets();
  }
}

}  // namespace platform::storage
