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

#include "base/value.h"

namespace net {

class PackTable {
 public:
  // "pc", "android" or "ios".
  explicit PackTable(std::string_view platForm);

  // Bytes of a file or pack; 0 when unknown.
  std::int64_t SizeOf(const base::Value& record) const;
  // Where a pack is served; mirrors count from 0.
  std::string UrlOf(const base::Value& pack, int mirror) const;
  int mirrors() const;  // at least 1

  base::Value resList;
  base::Value packList;

 private:
  bool hasOwn(const base::Value& pack) const;

  std::string sizeKey_, urlKey_, folderKey_;
};

}  // namespace net
