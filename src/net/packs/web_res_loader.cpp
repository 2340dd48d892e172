#include "net/packs/web_res_loader.h"

#include <algorithm>

#include "base/events/guarded.h"

namespace net {

void WebResLoader::init(base::Value resList, base::Value packList) {
  packs_.init(std::move(resList), std::move(packList));
  initialised_ = true;
}

void WebResLoader::release() {
  packs_.dispose();
  packs_.init({}, {});
  initialised_ = false;
}

std::optional<std::vector<std::string>> WebResLoader::getLoadQue(
    const std::vector<std::string>& names, const ErrorCall& errorCall) const {
  const PackTable& tables = packs_.tables();
  const auto fail = [&](PackCode code, const std::string& text) {
    base::Guarded("error of a download", [&] { errorCall({code, text, ""}); });
    return std::nullopt;
  };
  if (!initialised_) return fail(CODE_MIS_CFG, "WebResLoader 未初始");
  if (!tables.resList.isRecord()) return fail(CODE_MIS_CFG, "资源列表配置 出错");
  if (!tables.packList.isRecord()) return fail(CODE_MIS_PACKCFG, "下载包列表配置 出错");

  std::vector<std::string> packs;
  for (const std::string& name : names) {
    if (name.empty()) continue;
    const base::Value& file = tables.resList[name];
    const std::string id = file["packID"].textOr("");
    if (!tables.packList[id].isRecord()) {  // nobody could fetch it: it is taken as it lies here
      base::ReportError("lists of files", name + " has no pack");
      continue;
    }
    if (isHere(name, tables.FileSize(file))) continue;
    if (std::find(packs.begin(), packs.end(), id) != packs.end()) continue;
    const auto size = [&](const std::string& pack) {
      return tables.PackSize(tables.packList[pack]);
    };
    const auto larger = std::find_if(packs.begin(), packs.end(), [&](const std::string& pack) {
      return size(pack) >= size(id);
    });
    packs.insert(larger, id);
  }
  return packs;
}

// A downloaded file of another size is an old one, whatever ships with the program.
bool WebResLoader::isHere(const std::string& name, std::int64_t size) const {
  std::string url = files_.storage().Find(name);
  if (url.empty()) url = files_.application().Find(name);
  return !url.empty() && platform::storage::SizeOfPlace(platform::storage::PlaceOfUrl(url)) ==
                             static_cast<std::uint64_t>(size);
}

bool WebResLoader::isFileExist(const std::vector<std::string>& names) const {
  if (names.empty()) return true;
  const auto missing = getLoadQue(names);
  return missing && missing->empty();
}

bool WebResLoader::load(const std::vector<std::string>& names, PackCalls calls) {
  auto missing = getLoadQue(names, calls.errorCall);
  if (!missing) return false;
  if (missing->empty()) return true;
  packs_.LoadCfgPack(std::move(*missing), std::move(calls));
  return false;
}

}  // namespace net
