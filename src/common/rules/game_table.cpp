#include "common/rules/game_table.h"

#include <string>

#include "base/codec/codec.h"
#include "base/codec/json.h"

namespace common {
namespace {

// The first 30 bits of the table's digest; lists of files have them below zero.
int VersionOf(std::string_view name, std::string_view text) {
  const int digest =
      static_cast<int>(std::stoul(base::Sha256Bytes(text).substr(0, 8), nullptr, 16) >> 2);
  const bool isList = name.find("_res") != name.npos && !name.starts_with("shell_res");
  return isList ? kNeverKept - digest : digest;
}

}  // namespace

base::Value GameTable(std::string_view name, std::string_view text) {
  base::Value table = base::ParseJson(text);
  if (!table.isRecord()) return {};
  table.Set("ver", VersionOf(name, text));
  table.Set("finished", 1);
  return table;
}

}  // namespace common
