#include "shell/data/table_store.h"

#include <algorithm>

#include "base/codec/object_codec.h"

namespace shell {

using base::Value;
using Bytes = base::Ref<base::Bytes>;

namespace {

constexpr char kVersions[] = "res/cfg/cfgVer.cfg";

std::string PathOf(const std::string& name) { return "res/cfg/" + name + ".cfg"; }

// Empty when it is missing or broken.
Value ReadRecord(const Bytes& bytes) {
  const Value record = bytes ? base::ReadObject(*bytes) : Value();
  return record.isRecord() ? record : Value::Record();
}

}  // namespace

// Large tables take a while: they are read and understood beside the frames.
void TableStore::Run(std::function<Value()> read, base::Callback<const Value&> answer) {
  const auto table = std::make_shared<Value>();
  reads_.Own(workers_.Run([table, read] { *table = read(); }, [table, answer] { answer(*table); }));
}

void TableStore::ReadVersions(base::Callback<const Value&> answer) {
  const auto read = [this] {
    Value versions = ReadRecord(files_.application().Read(kVersions));
    const Value fetched = ReadRecord(files_.storage().Read(kVersions));
    for (const auto& [name, version] : fetched.entries()) {
      if (!isShipped(std::string(name))) versions.Set(name, version);
    }
    return versions;
  };
  Run(read, {this, [this, answer](const Value& versions) {
               localVerCfg_ = versions;
               answer(localVerCfg_);
             }});
}

void TableStore::Read(const std::string& name, base::Callback<const Value&> answer) {
  const auto read = [this, name, noted = localVerCfg_[name].toInt()] {
    const Value table = ReadRecord(files_.Read(PathOf(name)));
    return table["ver"].toInt() == noted ? table : Value();
  };
  Run(read, std::move(answer));
}

bool TableStore::isShipped(const std::string& name) const {
  return !files_.storage().Exists(PathOf(name));
}

// The server names its tables. One may take the place of a table that the program brings, but not
// of another kind of file, such as the description of a screen.
bool TableStore::mayWrite(const std::string& name) const {
  const bool plain = !name.empty() && std::all_of(name.begin(), name.end(), [](unsigned char c) {
    return c < 128 && (std::isalnum(c) || c == '_');
  });
  if (!plain || name == "cfgVer" || name == "serverList") return false;
  const Bytes shipped = files_.application().Read(PathOf(name));
  return !shipped || base::ReadObject(*shipped).isRecord();
}

void TableStore::Write(const std::string& name, const Value& table) {
  const Bytes bytes = mayWrite(name) ? base::WriteObject(table) : nullptr;
  if (!bytes) return;
  const auto note = [this, name, version = table["ver"].toInt()](bool written) {
    if (!written) return;
    localVerCfg_.Set(name, version);
    changed_ = true;
    WriteVersions();
  };
  files_.WriteAsync(PathOf(name), bytes, {this, note});
}

// One at a time, or an older list could come after a newer one.
void TableStore::WriteVersions() {
  if (writing_ || !changed_) return;
  writing_ = true;
  changed_ = false;
  files_.WriteAsync(kVersions, base::WriteObject(localVerCfg_), {this, [this](bool) {
                                                                   writing_ = false;
                                                                   WriteVersions();
                                                                 }});
}

}  // namespace shell
