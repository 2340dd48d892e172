#include "platform/storage/folder.h"

#include <unistd.h>

#include <filesystem>

#include "base/text/safe_path.h"
#include "base/text/text.h"
#include "platform/storage/new_files.h"
#include "platform/storage/open_file.h"

namespace platform::storage {
namespace {

namespace fs = std::filesystem;

constexpr std::string_view kScheme = "file://";

bool IsInside(const fs::path& place, const fs::path& folder) {
  std::error_code error;
  const fs::path inner = fs::canonical(place, error);
  if (error) return false;
  const fs::path outer = fs::canonical(folder, error);
  return !error &&
         std::mismatch(outer.begin(), outer.end(), inner.begin(), inner.end()).first == outer.end();
}

}  // namespace

std::string FileUrl(std::string_view place) {
  if (!place.starts_with('/')) return "";
  std::string url(kScheme);
  for (const std::string_view part : base::Split(place.substr(1), "/")) {
    url += '/';
    url += base::EscapeForm(part);
  }
  return url;
}

std::string PlaceOfUrl(std::string_view url) {
  if (!url.starts_with(kScheme)) return "";
  url.remove_prefix(kScheme.size());
  std::string place = base::PercentDecode(url.substr(0, url.find_first_of("?#")));
  return place.starts_with('/') ? place : "";
}

base::Ref<base::Bytes> ReadPlace(const std::string& place) {
  OpenFile file(place, O_RDONLY | O_NONBLOCK);  // a pipe must not hold us up
  const auto size = file.size();
  if (!size || *size > Folder::kLargestRead) return nullptr;
  std::vector<std::uint8_t> data(*size);
  if (!file.ReadAll(data)) return nullptr;
  return base::MakeRef<base::Bytes>(std::move(data));
}

std::uint64_t SizeOfPlace(const std::string& place) {
  std::error_code error;
  std::uint64_t size = fs::file_size(place, error);
  if (!error) return size;
  error.clear();
  size = 0;
  for (fs::recursive_directory_iterator entry(place, error), end; !error && entry != end;
       entry.increment(error)) {
    std::error_code gone;
    if (entry->is_regular_file(gone)) size += entry->file_size(gone);
  }
  return size;
}

Folder::Folder(std::string place) : place_(std::move(place)) {
  while (place_.size() > 1 && place_.ends_with('/')) place_.pop_back();
}

std::string Folder::Resolve(std::string_view path) const {
  const std::string absolute = PlaceOfUrl(path);
  if (!absolute.empty()) {
    if (absolute == place_) return place_;
    if (!absolute.starts_with(place_ + "/")) return "";
    path = std::string_view(absolute).substr(place_.size() + 1);
  }
  if (path.empty()) return place_;
  const auto safe = base::SafePath::Parse(path);
  if (!safe) return "";

  std::string place = place_;
  bool isThere = true;  // below what is missing there are no links
  for (const std::string_view part : base::Split(safe->text(), "/")) {
    place += '/';
    place += part;
    if (!isThere) continue;
    std::error_code error;
    const fs::file_status status = fs::symlink_status(place, error);
    if (fs::is_symlink(status) && !IsInside(place, place_)) return "";
    isThere = fs::exists(status);
  }
  return place;
}

std::string Folder::Url(std::string_view path) const { return FileUrl(Resolve(path)); }

std::uint64_t Folder::Size(std::string_view path) const { return SizeOfPlace(Resolve(path)); }

base::Ref<base::Bytes> Folder::Read(std::string_view path) const {
  return ReadPlace(Resolve(path));
}

std::string Folder::Find(std::string_view path) const {
  const std::string place = Resolve(path);
  std::error_code error;
  return fs::exists(place, error) ? FileUrl(place) : "";
}

std::vector<std::string> Folder::List(std::string_view path) const {
  const std::string place = Resolve(path);
  std::vector<std::string> names;
  if (place.empty()) return names;
  std::error_code error;
  for (fs::directory_iterator entry(place, error), end; !error && entry != end;
       entry.increment(error)) {
    std::string name = entry->path().filename();
    if (name == NewFiles::kUnfinished) continue;
    std::error_code gone;
    names.push_back(entry->is_directory(gone) ? name + "/" : name);
  }
  std::sort(names.begin(), names.end());
  return names;
}

bool Folder::Write(std::string_view path, std::span<const std::uint8_t> bytes) {
  NewFiles files(*this);
  return files.Add(path, bytes) && files.Place();
}

bool Folder::Write(std::string_view path, std::string_view text) {
  return Write(path, {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()});
}

bool Folder::mayWrite() const {
  if (access(place_.c_str(), W_OK | X_OK) == 0) return true;
  return errno == ENOENT && place_ != "/" && Folder(fs::path(place_).parent_path()).mayWrite();
}

bool Folder::Remove(std::string_view path) {
  const std::string place = Resolve(path);
  if (place.empty() || place == place_) return false;
  std::error_code error;
  fs::remove_all(place, error);
  return !error;
}

bool Folder::Prepare() {
  std::error_code error;
  fs::create_directories(place_, error);
  return !error && mayWrite() && NewFiles::TidyUp(*this);
}

}  // namespace platform::storage
