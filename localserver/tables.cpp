#include "localserver/tables.h"

#include "base/codec/codec.h"
#include "base/codec/json.h"
#include "base/text/text.h"

namespace localserver {
namespace {

constexpr int kNeverStored = -10'000;  // fetched each time they are asked for

// The first 30 bits of the table's digest.
int VersionOf(const std::string& name, std::string_view text) {
  const bool list = name.find("_res") != name.npos && !name.starts_with("shell_res");
  if (list) return kNeverStored;
  return static_cast<int>(std::stoul(base::Sha256Bytes(text).substr(0, 8), nullptr, 16) >> 2);
}

}  // namespace

Tables::Tables(const platform::storage::Folder& content, const std::string& address) {
  constexpr std::string_view kEnding = ".json";
  for (const std::string& file : content.List("tables")) {
    if (!file.ends_with(kEnding)) continue;
    const std::string name = file.substr(0, file.size() - kEnding.size());
    const auto bytes = content.Read("tables/" + file);
    if (!bytes) continue;
    const std::string text = base::ReplaceAll(bytes->view(), "\"BASE", "\"" + address);
    base::Value table = base::ParseJson(text);
    if (!table.isRecord()) continue;
    // Another address makes another version: clients would go on asking the old one for packs.
    const int version = VersionOf(name, text);
    table.Set("ver", version);
    table.Set("finished", 1);
    versions_.Push(name + "|" + std::to_string(version));
    tables_[name] = std::move(table);
  }
}

const base::Value& Tables::Get(const std::string& name) const {
  const auto found = tables_.find(name);
  return found == tables_.end() ? base::Value::None() : found->second;
}

}  // namespace localserver
