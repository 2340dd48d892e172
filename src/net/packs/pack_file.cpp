#include "net/packs/pack_file.h"

#include <fmt/format.h>

#include <set>

#include "base/codec/codec.h"
#include "base/codec/object_codec.h"
#include "base/text/safe_path.h"
#include "base/text/text.h"
#include "platform/storage/new_files.h"

namespace net {
namespace {

constexpr std::size_t kHead = 4;
constexpr std::string_view kPlace = "res/";

bool IsWhole(const base::Bytes& pack) {
  if (pack.size() < kHead) return false;
  const std::uint8_t* head = pack.data();
  const std::uint32_t length = head[0] << 24 | head[1] << 16 | head[2] << 8 | head[3];
  return length == pack.size();
}

// Puts the file's true bytes in place. "" when they are what they must be, else what is wrong.
// Compressed files of unknown size share the `room`.
std::string Unpack(const PackFile& file, std::size_t& room) {
  const std::size_t most = file.size ? static_cast<std::size_t>(*file.size) : room;
  if (!file.zip.empty() && !base::Inflate(*file.bytes, file.zip, most)) {
    return fmt::format("下载文件损坏或大于配置大小。|{}|配置大小{}", file.path, most);
  }
  if (!file.size && !file.zip.empty()) room -= file.bytes->size();
  if (!file.size || file.bytes->size() == most) return "";
  return fmt::format("下载列表配置出错,下载文件与配置大小不符。|{}|配置大小{}|实际大小{}",
                     file.path, most, file.bytes->size());
}

}  // namespace

bool IsOneFile(const std::string& savePath) {
  return !savePath.empty() && !savePath.ends_with('/');
}

std::optional<std::vector<PackFile>> ReadPack(const base::Bytes& pack,
                                              const std::string& savePath) {
  if (!IsWhole(pack)) return {};
  std::vector<PackFile> files;
  std::set<std::string> paths;  // one file, one place: else many could grow where one is allowed
  const auto add = [&](const std::string& path, const base::Ref<base::Bytes>& bytes,
                       std::string zip) {
    const auto safe = base::SafePath::ParseRooted(path);
    const bool good =
        safe && bytes && safe->text().starts_with(kPlace) && paths.insert(safe->text()).second;
    if (good) files.push_back({safe->text(), bytes, std::move(zip)});
    return good;
  };
  if (IsOneFile(savePath)) {
    if (!add(savePath, pack.Clone(), "")) return {};
    return files;
  }
  const base::Value list = base::ReadObject(pack, kHead);
  if (!list.isList()) return {};
  for (const base::Value& file : list.items()) {
    const std::string path = file["path"].textOr("") + file["name"].textOr("");
    const std::string zip = base::ToLower(file["zip"].textOr(""));
    if (!add(path, file["bytearray"].bytes(), zip)) return {};
  }
  return files;
}

std::string WritePack(platform::storage::Folder& storage, std::vector<PackFile> files) {
  platform::storage::NewFiles fresh(storage);
  std::string trouble;
  std::size_t room = base::kInflateLimit;
  bool written = true;
  for (PackFile& file : files) {
    trouble = Unpack(file, room);
    if (!trouble.empty()) break;
    written = fresh.Add(file.path, file.bytes->span()) && written;
    file.bytes.reset();  // a pack may be large
  }
  written = fresh.Place() && written;
  return trouble.empty() && !written ? "下载文件无法写入。" : trouble;
}

}  // namespace net
