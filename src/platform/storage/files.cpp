#include "platform/storage/files.h"

#include <cstdlib>
#include <filesystem>

namespace platform::storage {
namespace {

namespace fs = std::filesystem;

// The value of an environment variable, or nothing when it is missing or empty.
std::optional<std::string> Environment(const char* name) {
  const char* value = std::getenv(name);
  if (!value || !*value) return {};
  return value;
}

fs::path DataHome() {
  if (const auto data = Environment("XDG_DATA_HOME")) return *data;
  if (const auto home = Environment("HOME")) return fs::path(*home) / ".local" / "share";
  return fs::temp_directory_path();
}

fs::path ProgramFolder() {
  std::error_code error;
  return fs::read_symlink("/proc/self/exe", error).parent_path();
}

}  // namespace

Files::Places Files::UsualPlaces() {
  const auto absolute = [](const fs::path& path) { return fs::absolute(path).lexically_normal(); };
  return {
      .application = absolute(Environment("SAFEHOUSE_CONTENT")
                                  .value_or((ProgramFolder().parent_path() / "content").string())),
      .storage =
          absolute(Environment("SAFEHOUSE_STORAGE").value_or((DataHome() / "safehouse").string())),
  };
}

Files::Files(base::Time& time, Places places)
    : time_(time),
      application_(std::move(places.application)),
      storage_(std::move(places.storage)) {
  storage_.Prepare();
}

std::string Files::Find(std::string_view path) const {
  if (path.empty()) return "";
  std::string found = damaged_.contains(path) ? "" : storage_.Find(path);
  if (found.empty()) found = application_.Find(path);
  if (!found.empty()) return found;
  const bool allowed = std::find(allowed_.begin(), allowed_.end(), path) != allowed_.end();
  return allowed ? std::string(path) : "";
}

std::string Files::Address(std::string_view path) const {
  std::string found = Find(path);
  return found.empty() ? std::string(path) : found;
}

base::Ref<base::Bytes> Files::Read(std::string_view path) const {
  return ReadPlace(PlaceOfUrl(Find(path)));
}

std::uint64_t Files::Size(std::string_view path) const {
  return SizeOfPlace(PlaceOfUrl(Find(path)));
}

base::Handle<> Files::ReadAsync(std::string_view path,
                                base::Callback<base::Ref<base::Bytes>> answer) {
  const auto result = std::make_shared<base::Ref<base::Bytes>>();
  return time_.workers.Run([result, place = PlaceOfUrl(Find(path))] { *result = ReadPlace(place); },
                           [result, answer = std::move(answer)] { answer(std::move(*result)); });
}

base::Handle<> Files::WriteAsync(std::string_view path, base::Ref<base::Bytes> bytes,
                                 base::Callback<bool> answer) {
  const auto written = std::make_shared<bool>(false);
  return time_.workers.Run(
      [written, storage = storage_, path = std::string(path), bytes = std::move(bytes)]() mutable {
        *written = storage.Write(path, bytes->span());
      },
      [written, answer = std::move(answer)] { answer(*written); });
}

void Files::PutAside(std::string_view path) {
  const std::string aside = std::string(path) + ".damaged";
  storage_.Remove(aside);
  std::error_code error;
  fs::rename(PlaceOfUrl(storage_.Url(path)), PlaceOfUrl(storage_.Url(aside)), error);
  if (error) damaged_.emplace(path);
}

std::string Files::Allow(std::string_view place) {
  std::string address = FileUrl(place);
  if (!address.empty()) allowed_.push_back(address);
  return address;
}

}  // namespace platform::storage
