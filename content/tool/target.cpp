#include "content/tool/target.h"

#include <filesystem>
#include <stdexcept>

#include "base/codec/codec.h"
#include "base/codec/json.h"
#include "content/tool/sources/slip.h"

namespace content {
namespace {

constexpr const char* kMemory = "made.json";

// Another version of this tool makes everything anew.
std::string ThisTool() {
  return base::Md5Bytes(platform::storage::ReadPlace("/proc/self/exe")->view());
}

}  // namespace

std::vector<std::string> FilesBelow(const Folder& folder, const std::string& path) {
  std::vector<std::string> files;
  for (const std::string& name : folder.List(path)) {
    const std::string place = path.empty() || path.ends_with('/') ? path + name : path + "/" + name;
    if (!name.ends_with('/')) {
      files.push_back(place);
      continue;
    }
    for (std::string& inner : FilesBelow(folder, place)) files.push_back(std::move(inner));
  }
  return files;
}

Target::Target(const Folder& sources, Folder& folder)
    : sources_(sources), folder_(folder), tool_(ThisTool()) {
  if (const auto memory = folder.Read(kMemory)) before_ = base::ParseJson(memory->view());
}

Target::~Target() {
  if (isBegun_) Remember(true);  // also what a build has made that ended with a slip
}

std::string Target::DigestOf(const std::vector<std::string>& sources,
                             const std::string& how) const {
  std::string all = tool_ + how;
  for (const std::string& source : sources) {
    const auto bytes = sources_.Read(source);
    if (!bytes) throw Slip("there is no source " + source, source);
    all += source + base::Md5Bytes(bytes->view());
  }
  return base::Md5Bytes(all);
}

void Target::Make(const std::vector<std::string>& files, const std::vector<std::string>& sources,
                  const std::string& how, const std::function<void()>& make) {
  const std::string digest = DigestOf(sources, how);
  bool fresh = true;
  for (const std::string& file : files) {
    if (now_.has(file)) throw Slip(file + " is made twice", file);
    fresh = fresh && before_[file].text() == digest && folder_.Exists(file);
    now_.Set(file, "");
  }
  if (!fresh) {
    if (!isBegun_) Remember(false);  // who is killed meanwhile leaves nothing to rely on
    isBegun_ = true;
    make();
    made_ += static_cast<int>(files.size());
  }
  for (const std::string& file : files) now_.Set(file, digest);
}

void Target::Copy(const std::string& source, const std::string& file) {
  Make({file}, {source}, "copy", [&] { Write(file, sources_.Read(source)->view()); });
}

void Target::MakeText(const std::string& file, const std::string& text) {
  Make({file}, {}, text, [&] { Write(file, text); });
}

std::vector<std::string> Target::MadeAt(const std::string& place) const {
  std::vector<std::string> files;
  for (const auto& [file, digest] : now_.entries()) {
    if (file == place || (place.ends_with('/') && file.starts_with(place)))
      files.emplace_back(file);
  }
  return files;
}

void Target::Write(const std::string& file, std::string_view bytes) {
  if (!Put(file, bytes)) throw std::runtime_error("cannot write " + file);
}

// Who depends on a file that stays the same is not built anew. Whoever uses the device may read it.
bool Target::Put(const std::string& file, std::string_view bytes) {
  using std::filesystem::perms;
  const auto old = folder_.Read(file);
  if ((!old || old->view() != bytes) && !folder_.Write(file, bytes)) return false;
  std::filesystem::permissions(folder_.place() + "/" + file,
                               perms::owner_write | perms::owner_read | perms::group_read |
                                   perms::others_read);
  return true;
}

// An empty folder would still be taken for a level or a role.
void Target::RemoveWithFolders(std::string place) {
  do {
    folder_.Remove(place);
    place.resize(place.find('/') == place.npos ? 0 : place.rfind('/'));
  } while (!place.empty() && folder_.List(place).empty());
}

void Target::Finish() {
  for (const auto& [file, digest] : before_.entries()) {
    if (!now_.has(file)) RemoveWithFolders(std::string(file));
  }
  before_ = now_;
  if (!Remember(true)) throw std::runtime_error("cannot write " + folder_.place());
}

// Every file that an earlier build or this one has made, so that a later one can remove it.
bool Target::Remember(bool withDigests) {
  base::Value files = before_.isRecord() ? before_.Clone() : base::Value::Record();
  for (const auto& [file, digest] : now_.entries()) files.Set(file, digest);
  for (const std::string& file : withDigests ? std::vector<std::string>() : files.keys()) {
    files.Set(file, "");
  }
  return Put(kMemory, base::WriteJson(files).value());
}

}  // namespace content
