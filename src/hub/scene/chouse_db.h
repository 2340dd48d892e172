// chouse_db.h
// The files of the hub itself, read together before its 3D view is built, and the pictures that are
// made of them. A file that is missing is missed by whoever wants it, and holds nothing up.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "net/files/file_manager.h"
#include "platform/draw2d/texture/atlas.h"

namespace hub {

using BytesRef = base::Ref<base::Bytes>;

class CHouseDB : public base::Counted {
 public:
  static constexpr const char* Load_SHADOW_ATF = "res/platformRes/PMK/shadow.atf";
  static constexpr const char* Load_HOUSE_LIGHT_ATF = "res/platformRes/PMK/safehouselight.atf";
  static constexpr const char* Load_HOUSE_LIGHT_XML = "res/platformRes/PMK/safehouselight.xml";

  explicit CHouseDB(net::FileManager& files) : files_(files) {}

  // Nothing while it runs or after it; `release` allows the next one.
  void InitRes(base::Callback<> done);
  bool hasInit() const { return hasInit_; }

  // None for other files and until they are read. All who ask share the bytes.
  BytesRef GetResData(std::string_view path) const;
  void ReleaseRes();
  void releaseResData(std::string_view path);
  void release();

 private:
  void OnFiles(const base::Value& files);

  net::FileManager& files_;
  std::map<std::string, BytesRef, std::less<>> ResData_ = {{Load_SHADOW_ATF, nullptr}};
  bool hasInit_ = false;
  base::Callback<> done_;
};

class HouseSourceManager {
 public:
  explicit HouseSourceManager(const CHouseDB& files) : files_(files) {}

  BytesRef getATFByteArray(std::string_view path) const { return files_.GetResData(path); }

  // Of a sheet, which is made once for each picture. None when one of the two is not there.
  using Texture = base::Ref<platform::draw2d::Texture>;
  Texture getTextureWithName(std::string_view name, const std::string& atf, const std::string& xml);
  std::vector<Texture> getTexturesWithName(std::string_view prefix, const std::string& atf,
                                           const std::string& xml);
  void dispose() { atlases_.clear(); }

 private:
  base::Ref<platform::draw2d::Atlas> setupAtlas(const std::string& atf, const std::string& xml);

  const CHouseDB& files_;
  std::map<std::string, base::Ref<platform::draw2d::Atlas>> atlases_;
};

}  // namespace hub
