#include "platform/storage/kept_files.h"

#include <fcntl.h>

#include <cstdio>
#include <stdexcept>

#include "base/codec/codec.h"
#include "platform/storage/new_files.h"
#include "platform/storage/open_file.h"

namespace platform::storage {
namespace {

constexpr std::size_t kSeal = 65;  // bytes: a line break and the digits of the digest

std::string BeforeOf(const std::string& path) { return path + ".before"; }

std::string Sealed(const std::string& bytes) { return bytes + '\n' + base::Sha256Bytes(bytes); }

// Without its digest; nothing when there is none that fits.
std::optional<std::string_view> Unsealed(std::string_view bytes) {
  if (bytes.size() < kSeal) return {};
  const std::string_view content = bytes.substr(0, bytes.size() - kSeal);
  if (bytes.substr(content.size()) != '\n' + base::Sha256Bytes(content)) return {};
  return content;
}

}  // namespace

struct KeptFiles::Version {
  base::Ref<base::Bytes> bytes;
  bool isThere = false, isSealed = false;

  // Those of older programs have no digest.
  std::string_view content() const { return isSealed ? *Unsealed(bytes->view()) : bytes->view(); }
  bool TakeBy(const Take& take) const { return bytes && take(content()); }
};

// While there are no more handles, a file that cannot be opened may be a good one; and there may be
// one again a moment later.
KeptFiles::Version KeptFiles::Look(const std::string& path) const {
  if (!NewFiles::FinishMoves(folder_)) throw std::runtime_error(path + " cannot be read just now");
  auto bytes = folder_.Read(path);
  if (!bytes) {
    if (!OpenFile("/", O_RDONLY)) throw std::runtime_error(path + " cannot be read just now");
    bytes = folder_.Read(path);
  }
  if (!bytes) return {.isThere = folder_.Exists(path)};
  return {bytes, true, Unsealed(bytes->view()).has_value()};
}

KeptFiles::Found KeptFiles::Read(const std::string& path, const Take& take) {
  const Version newest = Look(path), before = Look(BeforeOf(path));
  if (!newest.isThere && !before.isThere) return Found::Nothing;
  const bool isGood = newest.TakeBy(take);
  if (!isGood && !before.TakeBy(take)) return Found::Damaged;
  if (isGood && before.isSealed) return Found::Whole;
  if (!isGood) PutAside(path, path);
  if (!before.bytes) PutAside(path, BeforeOf(path));  // perhaps no file at all
  Write({{path, std::string((isGood ? newest : before).content()), true}});
  return Found::Whole;
}

bool KeptFiles::Write(const std::vector<File>& files) {
  if (!NewFiles::FinishMoves(folder_)) return false;
  NewFiles fresh(folder_);
  for (const auto& [path, bytes, twice] : files) {
    const std::string sealed = Sealed(bytes);
    const std::span data(reinterpret_cast<const std::uint8_t*>(sealed.data()), sealed.size());
    const bool both = twice || !folder_.Exists(path);
    if (both && !fresh.Add(BeforeOf(path), data)) return false;
    if (!fresh.Add(path, data, both ? "" : BeforeOf(path))) return false;
  }
  return fresh.PlaceTogether();
}

void KeptFiles::PutAside(const std::string& path) {
  PutAside(path, path);
  PutAside(path, BeforeOf(path));
}

void KeptFiles::PutAside(const std::string& path, const std::string& version) {
  std::string aside = path + ".damaged";
  for (int i = 2; folder_.Exists(aside); ++i) aside = path + ".damaged" + std::to_string(i);
  std::rename(PlaceOfUrl(folder_.Url(version)).c_str(), PlaceOfUrl(folder_.Url(aside)).c_str());
}

bool KeptFiles::Remove(const std::string& path) {
  const std::size_t slash = path.rfind('/');
  const std::string parent = slash == path.npos ? "" : path.substr(0, slash + 1);
  bool all = true;
  for (const std::string& name : folder_.List(parent)) {
    const std::string each = parent + name;
    const bool isOurs =
        each == path || each == BeforeOf(path) || each.starts_with(path + ".damaged");
    if (isOurs) all = folder_.Remove(each) && all;
  }
  return all;
}

}  // namespace platform::storage
