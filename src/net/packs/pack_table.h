// pack_table.h
// The two tables behind all downloads, live objects of the configuration cache:
//
//   resAll      path of a file → {packID, all_size, android_size, ios_size}
//   packAllNew  id of a pack → {all_url, all_size, …, dsavepath}, and "urlCfg" with the mirrors
//
// A record's own size and address for this platform come before those for all.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/value/value.h"

namespace net {

class PackTable {
 public:
  // "pc", "android" or "ios".
  explicit PackTable(std::string_view platForm);

  // Bytes, by the record in "resAll" or "packAllNew"; 0 when unknown.
  std::int64_t FileSize(const base::Value& file) const;
  std::int64_t PackSize(const base::Value& pack) const;
  // Where a pack is served, one address for each mirror.
  std::vector<std::string> UrlsOf(const base::Value& pack) const;

  base::Value resList;
  base::Value packList;

 private:
  bool hasOwn(const base::Value& pack) const;  // one made for this platform

  std::string sizeKey_, urlKey_, folderKey_;
};

}  // namespace net
