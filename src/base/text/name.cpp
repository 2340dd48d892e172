/*
 * Stores each text once in a shared set, and a Name points to the entry. Nothing here removes
 * entries, and an unordered_set keeps their addresses when it grows, so the pointers stay valid.
 */
#include "base/text/name.h"

#include <mutex>
#include <shared_mutex>
#include <unordered_set>

namespace base {
namespace {

struct Hash {
  using is_transparent = void;
  std::size_t operator()(std::string_view text) const {
    return std::hash<std::string_view>()(text);
  }
};

struct Table {
  std::shared_mutex lock;
  std::unordered_set<std::string, Hash, std::equal_to<>> texts{""};
};

Table& table() {
  static auto* table = new Table;  // outlives every static object that holds a name
  return *table;
}

}  // namespace

Name Name::Known(std::string_view text) {
  Name name;
  Table& all = table();
  const std::shared_lock read(all.lock);
  if (const auto found = all.texts.find(text); found != all.texts.end()) name.text_ = &*found;
  return name;
}

Name::Name(std::string_view text) {
  Table& all = table();
  {
    const std::shared_lock read(all.lock);
    if (const auto found = all.texts.find(text); found != all.texts.end()) {
      text_ = &*found;
      return;
    }
  }
  const std::unique_lock write(all.lock);
  // Another thread may have added the text between the two locks; emplace then returns the
  // existing entry.
  text_ = &*all.texts.emplace(text).first;
}

}  // namespace base
