#include "shell/start/start_files.h"

#include <algorithm>

#include "base/codec/object_codec.h"
#include "base/codec/xml.h"
#include "base/events/error.h"
#include "content/sheets.h"
#include "core/ground.h"
#include "core/server/configuration.h"
#include "platform/draw2d/texture/picture.h"
#include "platform/storage/files.h"

namespace shell {

using base::Value;

namespace {

struct CfgFile {
  const char *url, *key;  // a property of core::Configuration
};
// The texts last: which ones a channel shows depends on the others.
constexpr CfgFile kPreAddCfg[] = {
    {"res/cfg/version.cfg", "verConData"},
    {"res/cfg/operators.cfg", "platformOperatorsCon"},
    {"res/cfg/platforms.cfg", "platFormCon"},
    {"res/cfg/language.cfg", "lanCon"},
};
constexpr const char* kReadLater[] = {
    "res/progress/0.atf",
    "res/progress/1.atf",
    "res/progress/2.atf",
    "res/progress/loading.atf",
    "res/world/Particle/totalParticleXml.xml",
    "res/world/Particle/particleAwp.awp",
};

constexpr const char* kFolders[] = {"res/cfg/",      "res/font/",
                                    "res/library/",  "res/nomalRes/loginTitles/",
                                    "res/progress/", "res/ui/"};

bool IsTable(const base::Bytes& bytes) { return base::DecodeTable(bytes).isRecord(); }
bool IsXml(const base::Bytes& bytes) { return base::ParseXml(bytes.view()).has_value(); }
bool IsPicture(const base::Bytes& bytes) {
  return bool(platform::draw2d::DecodePicture(bytes.span()).bitmap);
}
constexpr struct {
  std::string_view ending;
  bool (*isGood)(const base::Bytes& bytes);
} kKinds[] = {{".cfg", IsTable}, {".json", IsTable},  {".fnt", IsXml},
              {".xml", IsXml},   {".png", IsPicture}, {".atf", IsPicture}};

// Of other kinds it is enough that they can be read.
bool IsGood(std::string_view path, const base::Bytes& bytes) {
  const auto kind =
      std::ranges::find_if(kKinds, [&](const auto& kind) { return path.ends_with(kind.ending); });
  return kind == std::end(kKinds) ? bytes.size() > 0 : kind->isGood(bytes);
}

}  // namespace

std::vector<std::string> FilesToRead() {
  std::vector<std::string> paths;
  for (const CfgFile& file : kPreAddCfg) paths.push_back(file.url);
  return paths;
}

bool isComplete(const platform::storage::Files& files) {
  const auto has = [&files](const std::string& path) { return files.Exists(path); };
  return std::all_of(std::begin(kReadLater), std::end(kReadLater), has) &&
         std::all_of(std::begin(content::TextureRes), std::end(content::TextureRes),
                     [&has](const content::SheetFile& sheet) { return has(sheet.url); });
}

std::vector<std::string> DamagedDownloads(const platform::storage::Folder& shipped,
                                          const platform::storage::Folder& downloaded) {
  std::vector<std::string> damaged;
  for (const std::string folder : kFolders) {
    for (const std::string& name : shipped.List(folder)) {
      const std::string path = folder + name;
      if (!downloaded.Exists(path)) continue;
      const auto bytes = downloaded.Read(path);
      if (!bytes || !IsGood(path, *bytes)) damaged.push_back(path);
    }
  }
  return damaged;
}

void TakeConfiguration(core::GameManager& game, const Value& read) {
  for (const auto& [url, key] : kPreAddCfg) {
    const auto bytes = read[url]["value"].bytes();
    const Value table = bytes ? base::DecodeTable(*bytes) : Value();
    if (!table.isRecord()) throw base::DataError(std::string(url) + " is broken");
    game.configuration.SetProperty(key, table);
  }
}

}  // namespace shell
