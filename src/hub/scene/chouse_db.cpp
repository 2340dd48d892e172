/*
 * Reads a fixed set of files in one go, holds their bytes, and makes picture sheets from them on
 * demand. The keys of the map are the list of what to read, so letting bytes go empties an entry
 * but keeps its key. The sheets are held apart from the bytes and stay until dispose, even when
 * the bytes have been released.
 */
#include "hub/scene/chouse_db.h"

namespace hub {

void CHouseDB::InitRes(base::Callback<> done) {
  // The flag is raised as the reading starts, not when it ends. A second caller returns here and
  // his callback is dropped, not queued.
  if (std::exchange(hasInit_, true)) return;
  ReleaseRes();
  done_ = std::move(done);
  std::vector<std::string> paths;
  for (const auto& [path, bytes] : ResData_) paths.push_back(path);
  files_.readFileListLocal(paths,
                           {this, [this](bool, const base::Value& files) { OnFiles(files); }});
}

void CHouseDB::OnFiles(const base::Value& files) {
  // After release a late answer must not fill the map again, and done_ is empty by then.
  if (!hasInit_) return;
  for (auto& [path, bytes] : ResData_) bytes = files[path]["value"].bytes();
  // Emptied before it is called, so the callback may itself call release or start another reading.
  std::exchange(done_, {})();
}

BytesRef CHouseDB::GetResData(std::string_view path) const {
  const auto found = ResData_.find(path);
  return found == ResData_.end() ? nullptr : found->second;
}

void CHouseDB::ReleaseRes() {
  for (auto& [path, bytes] : ResData_) bytes = nullptr;
}

void CHouseDB::releaseResData(std::string_view path) {
  const auto found = ResData_.find(path);
  if (found != ResData_.end()) found->second = nullptr;
}

void CHouseDB::release() {
  hasInit_ = false;
  done_ = {};
  ReleaseRes();
}

// ---- Pictures

base::Ref<platform::draw2d::Atlas> HouseSourceManager::setupAtlas(const std::string& atf,
                                                                  const std::string& xml) {
  if (atf.empty() || xml.empty()) return {};
  // The path of the picture alone is the key: asking for the same picture with another xml gives
  // the sheet made first.
  const auto known = atlases_.find(atf);
  if (known != atlases_.end()) return known->second;
  const BytesRef picture = getATFByteArray(atf), sheet = getATFByteArray(xml);
  // A failure is not remembered, so the same request can succeed once the bytes are there.
  if (!picture || !sheet) return {};
  const auto atlas = base::MakeRef<platform::draw2d::Atlas>(
      platform::draw2d::Texture::Decode(picture, {.file = atf}), sheet->view());
  return atlases_[atf] = atlas;
}

HouseSourceManager::Texture HouseSourceManager::getTextureWithName(std::string_view name,
                                                                   const std::string& atf,
                                                                   const std::string& xml) {
  const auto atlas = setupAtlas(atf, xml);
  return atlas ? atlas->Get(name) : nullptr;
}

std::vector<HouseSourceManager::Texture> HouseSourceManager::getTexturesWithName(
    std::string_view prefix, const std::string& atf, const std::string& xml) {
  std::vector<Texture> textures;
  const auto atlas = setupAtlas(atf, xml);
  if (!atlas) return textures;
  for (const std::string& name : atlas->List(prefix)) textures.push_back(atlas->Get(name));
  return textures;
}

}  // namespace hub
