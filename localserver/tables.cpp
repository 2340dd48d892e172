/*
 * Reads all tables into memory once, at construction, so that later lookups and the version list
 * need no disk.
 */
#include "localserver/tables.h"

#include "base/text/text.h"
#include "common/rules/game_table.h"

namespace localserver {
Tables::Tables(const platform::storage::Folder& content, const std::string& address) {
  constexpr std::string_view kEnding = ".json";
  for (const std::string& file : content.List("tables")) {
    if (!file.ends_with(kEnding)) continue;
    const std::string name = file.substr(0, file.size() - kEnding.size());
    const auto bytes = content.Read("tables/" + file);
    if (!bytes) continue;
    // The opening quote is part of the pattern, so `"BASE/a"` gets the address but `"xBASE"`
    // stays.
    const std::string text = base::ReplaceAll(bytes->view(), "\"BASE", "\"" + address);
    // Another address makes another version: clients would go on asking the old one for packs.
    base::Value table = common::GameTable(name, text);
    if (table.isNone()) continue;
    // Must come before the move below, which empties `table`.
    versions_.Push(name + "|" + table["ver"].toText());
    tables_[name] = std::move(table);
  }
}

const base::Value& Tables::Get(const std::string& name) const {
  const auto found = tables_.find(name);
  return found == tables_.end() ? base::Value::None() : found->second;
}

}  // namespace localserver
