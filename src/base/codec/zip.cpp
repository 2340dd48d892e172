#include "base/codec/zip.h"

#include <zip.h>

#include <algorithm>
#include <array>

namespace base {
namespace {

constexpr std::uint64_t kMostUnpacked = 256 << 20;

zip_source_t* SourceOf(std::span<const std::uint8_t> bytes) {
  return zip_source_buffer_create(bytes.data(), bytes.size(), 0, nullptr);
}

}  // namespace

struct Zip::Archive {
  std::vector<std::uint8_t> bytes;  // a copy: the caller's may change
  zip_t* file = nullptr;

  ~Archive() {
    if (file) zip_discard(file);
  }
};

Ref<Zip> Zip::Open(const Ref<Bytes>& bytes) {
  if (!bytes || !IsZip(bytes->span())) return nullptr;
  auto archive = std::make_unique<Archive>();
  archive->bytes = bytes->vector();
  zip_source_t* source = SourceOf(archive->bytes);
  if (!source) return nullptr;
  archive->file = zip_open_from_source(source, ZIP_RDONLY, nullptr);
  if (!archive->file) {
    zip_source_free(source);
    return nullptr;
  }
  std::vector<std::string> names;
  std::uint64_t unpacked = 0;
  const zip_int64_t count = zip_get_num_entries(archive->file, 0);
  for (zip_int64_t i = 0; i < count; ++i) {
    zip_stat_t entry;
    if (zip_stat_index(archive->file, static_cast<zip_uint64_t>(i), 0, &entry) != 0) return nullptr;
    if (entry.size > kMostUnpacked - unpacked) return nullptr;
    unpacked += entry.size;
    names.emplace_back(entry.name);
  }
  Ref<Zip> zip = Ref<Zip>::Adopt(new Zip(archive.release()));
  zip->names_ = std::move(names);
  return zip;
}

Zip::Zip(Archive* archive) : archive_(archive) {}
Zip::~Zip() { delete archive_; }

Ref<Bytes> Zip::Read(std::size_t index) const {
  zip_stat_t entry;
  if (zip_stat_index(archive_->file, index, 0, &entry) != 0) return nullptr;
  if (entry.encryption_method != ZIP_EM_NONE) return nullptr;
  zip_file_t* file = zip_fopen_index(archive_->file, index, 0);
  if (!file) return nullptr;

  // Memory grows with what really arrives, whatever the entry's head says.
  std::vector<std::uint8_t> data;
  std::array<std::uint8_t, 65536> block;
  zip_int64_t read = 0;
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
  return Read(static_cast<std::size_t>(found - names_.begin()));
}

Ref<Bytes> WriteZip(std::span<const ZipEntry> entries) {
  zip_source_t* target = zip_source_buffer_create(nullptr, 0, 0, nullptr);
  zip_t* archive = target ? zip_open_from_source(target, ZIP_TRUNCATE, nullptr) : nullptr;
  if (!archive) {
    if (target) zip_source_free(target);
    return nullptr;
  }
  zip_source_keep(target);  // it outlives the archive: the result is read from it
  bool whole = true;
  for (const ZipEntry& entry : entries) {
    zip_source_t* source = zip_source_buffer(archive, entry.bytes ? entry.bytes->data() : nullptr,
                                             entry.bytes ? entry.bytes->size() : 0, 0);
    const zip_int64_t index = zip_file_add(archive, entry.name.c_str(), source, ZIP_FL_ENC_UTF_8);
    if (index < 0) {
      zip_source_free(source);
      whole = false;
      break;
    }
    // Always the same date (1 January 1980), so that the same content gives the same bytes.
    zip_file_set_dostime(archive, static_cast<zip_uint64_t>(index), 0, 0x21, 0);
  }
  if (!whole || zip_close(archive) != 0) {
    zip_discard(archive);
    zip_source_free(target);
    return nullptr;
  }
  zip_stat_t size;
  std::vector<std::uint8_t> bytes;
  if (zip_source_stat(target, &size) == 0 && zip_source_open(target) == 0) {
    bytes.resize(size.size);
    zip_source_read(target, bytes.data(), bytes.size());
    zip_source_close(target);
  }
  zip_source_free(target);
  return MakeRef<Bytes>(std::move(bytes));
}

}  // namespace base
