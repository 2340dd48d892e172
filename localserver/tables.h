// tables.h
// The configuration tables that clients ask for: one JSON file each in the content's folder
// "tables". A table's version comes from its bytes, so an edited one is fetched again.
#pragma once

#include <map>
#include <string>

#include "base/value/value.h"
#include "platform/storage/folder.h"

namespace localserver {

class Tables {
 public:
  // `address` takes the place of "BASE" where a text begins with it, as in the list of packs.
  Tables(const platform::storage::Folder& content, const std::string& address);

  // None when there is no such table.
  const base::Value& Get(const std::string& name) const;
  // "name|version" of every table.
  const base::Value& versions() const { return versions_; }

 private:
  std::map<std::string, base::Value> tables_;
  base::Value versions_ = base::Value::List();
};

}  // namespace localserver
