#include "shell/start/start_files.h"

#include <algorithm>

#include "base/codec/object_codec.h"
#include "base/events/error.h"
#include "content/sheets.h"
#include "core/ground.h"
#include "core/server/configuration.h"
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

void TakeConfiguration(core::GameManager& game, const Value& read) {
  for (const auto& [url, key] : kPreAddCfg) {
    const auto bytes = read[url]["value"].bytes();
    Value table = bytes ? base::DecodeTable(*bytes) : Value();
    if (!table.isRecord()) {
      const auto shipped = game.ground.files.application().Read(url);
      if (shipped) table = base::DecodeTable(*shipped);
    }
    if (!table.isRecord()) throw base::DataError(std::string(url) + " is broken");
    game.configuration.SetProperty(key, table);
  }
}

}  // namespace shell
