/*
 * Reads and writes zip archives in memory through libzip. Opening copies the archive, adds up the
 * sizes its entries declare and notes their names in index order; reading then unpacks one entry
 * at a time and checks its length. Writing goes into a growing buffer, which is read back after
 * closing. Ownership passes to libzip only when a call succeeds, so each smart pointer is released
 * after the check, not before.
 */
#include "base/codec/zip.h"

#include <zip.h>

#include <algorithm>
#include <array>

namespace base {
namespace {

constexpr std::uint64_t kMostUnpacked = 256 << 20;

struct Free {
  void operator()(zip_source_t* source) const { zip_source_free(source); }
  void operator()(zip_t* file) const { zip_discard(file); }
};
using Source = std::unique_ptr<zip_source_t, Free>;
using File = std::unique_ptr<zip_t, Free>;

bool AddEntry(zip_t* file, const ZipEntry& entry) {
  const std::span<const std::uint8_t> bytes =
      entry.bytes ? entry.bytes->span() : std::span<const std::uint8_t>();
  // libzip keeps a pointer to these bytes and reads them in zip_close, so the entries must live
  // until then. An entry with null bytes is written empty.
  Source source(zip_source_buffer(file, bytes.data(), bytes.size(), 0));
  // Without an overwrite flag a name that is already there is refused, so two entries of one name
  // make the whole writing fail.
  const zip_int64_t index = zip_file_add(file, entry.name.c_str(), source.get(), ZIP_FL_ENC_UTF_8);
  if (index < 0) return false;
  source.release();  // the file's now
  // Always the same date (1 January 1980), so that the same content gives the same bytes.
  return zip_file_set_dostime(file, static_cast<zip_uint64_t>(index), 0, 0x21, 0) == 0;
}

Ref<Bytes> ReadAll(zip_source_t* source) {
  zip_stat_t size;
  if (zip_source_stat(source, &size) != 0 || zip_source_open(source) != 0) return nullptr;
  std::vector<std::uint8_t> bytes(size.size);
  const zip_int64_t read = zip_source_read(source, bytes.data(), bytes.size());
  zip_source_close(source);
  if (read != static_cast<zip_int64_t>(bytes.size())) return nullptr;
  return MakeRef<Bytes>(std::move(bytes));
}

}  // namespace

// Members are destroyed in reverse order: the file goes first, while the bytes it reads from are
// still there. Keep `bytes` above `file`.
struct Zip::Archive {
  std::vector<std::uint8_t> bytes;  // a copy: the caller's may change
  File file;
};

Ref<Zip> Zip::Open(const Ref<Bytes>& bytes) {
  if (!bytes || !IsZip(bytes->span())) return nullptr;
  auto archive = std::make_unique<Archive>();
  archive->bytes = bytes->vector();
  Source source(zip_source_buffer_create(archive->bytes.data(), archive->bytes.size(), 0, nullptr));
  archive->file.reset(zip_open_from_source(source.get(), ZIP_RDONLY, nullptr));
  if (!archive->file) return nullptr;
  source.release();  // the file's now
  std::vector<std::string> names;
  std::uint64_t unpacked = 0;
  const zip_int64_t count = zip_get_num_entries(archive->file.get(), 0);
  for (zip_int64_t i = 0; i < count; ++i) {
    zip_stat_t entry;
    if (zip_stat_index(archive->file.get(), static_cast<zip_uint64_t>(i), 0, &entry) != 0)
      return nullptr;
    // Compared with what is left, so the sum cannot overflow: after 200 MiB, 56 are left, and an
    // entry of 60 is refused.
    if (entry.size > kMostUnpacked - unpacked) return nullptr;
    unpacked += entry.size;
    names.emplace_back(entry.name);
  }
  Ref<Zip> zip = Ref<Zip>::Adopt(new Zip(std::move(archive)));
  zip->names_ = std::move(names);
  return zip;
}

Zip::Zip(std::unique_ptr<Archive> archive) : archive_(std::move(archive)) {}
Zip::~Zip() = default;

Ref<Bytes> Zip::Read(std::size_t index) const {
  zip_stat_t entry;
  if (zip_stat_index(archive_->file.get(), index, 0, &entry) != 0) return nullptr;
  if (entry.encryption_method != ZIP_EM_NONE) return nullptr;
  zip_file_t* file = zip_fopen_index(archive_->file.get(), index, 0);
  if (!file) return nullptr;

  // Memory grows with what really arrives, whatever the entry's head says.
  std::vector<std::uint8_t> data;
  std::array<std::uint8_t, 65536> block;
  zip_int64_t read = 0;
  // Goes on until a read gives 0, since libzip reports a wrong checksum only at the end of the
  // data. An entry longer than declared stops the loop at most one block past its size, and the
  // test below refuses it.
  while ((read = zip_fread(file, block.data(), block.size())) > 0 && data.size() <= entry.size) {
    data.insert(data.end(), block.begin(), block.begin() + read);
  }
  zip_fclose(file);
  if (read != 0 || data.size() != entry.size) return nullptr;
  return MakeRef<Bytes>(std::move(data));
}

Ref<Bytes> Zip::Read(std::string_view name) const {
  const auto found = std::find(names_.begin(), names_.end(), name);
  if (found == names_.end()) return nullptr;
  // The position in `names_` is the archive index, because Open adds one name for each index. Of
  // equal names the first is read.
  return Read(static_cast<std::size_t>(found - names_.begin()));
}

Ref<Bytes> WriteZip(std::span<const ZipEntry> entries) {
  const Source target(zip_source_buffer_create(nullptr, 0, 0, nullptr));
  File file(zip_open_from_source(target.get(), ZIP_TRUNCATE, nullptr));
  if (!file) return nullptr;
  // The file owns one reference and `target` the other; without this one, closing would free the
  // buffer before ReadAll.
  zip_source_keep(target.get());  // it outlives the file: the result is read from it
  for (const ZipEntry& entry : entries) {
    if (!AddEntry(file.get(), entry)) return nullptr;
  }
  // A failed close leaves the file open, and `file` then discards it. With no entries libzip
  // removes the archive instead of writing it, so the reading below finds nothing.
  if (zip_close(file.get()) != 0) return nullptr;
  file.release();  // closing has freed it
  return ReadAll(target.get());
}

}  // namespace base
