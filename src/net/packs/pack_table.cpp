#include "net/packs/pack_table.h"

#include <algorithm>

namespace net {

PackTable::PackTable(std::string_view platForm) {
  const std::string name(platForm == "android" || platForm == "ios" ? platForm : "all");
  sizeKey_ = name + "_size";
  urlKey_ = name + "_url";
  folderKey_ = name == "android" ? "and" : name;
}

std::int64_t PackTable::FileSize(const base::Value& file) const {
  const std::int64_t own = file[sizeKey_].toInt64();
  return own > 0 ? own : file["all_size"].toInt64();
}

bool PackTable::hasOwn(const base::Value& pack) const {
  return pack[urlKey_].toBool() && pack[sizeKey_].toInt64() > 0;
}

std::int64_t PackTable::PackSize(const base::Value& pack) const {
  return pack[hasOwn(pack) ? sizeKey_ : "all_size"].toInt64();
}

std::vector<std::string> PackTable::UrlsOf(const base::Value& pack) const {
  const bool own = hasOwn(pack);
  const std::string url = pack[own ? urlKey_ : "all_url"].textOr("");
  const base::Value& mirrors = packList["urlCfg"]["url"];
  const base::Value& folder = packList["urlCfg"]["dir"][own ? folderKey_ : "all"];
  std::vector<std::string> urls;
  for (const base::Value& mirror : mirrors.items()) {
    urls.push_back(folder.isNothing() ? url
                                      : mirror.textOr("") + "/" + folder.textOr("") + "/" + url);
  }
  if (urls.empty()) urls.push_back(url);
  return urls;
}

}  // namespace net
