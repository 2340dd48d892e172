// The archives that clients download, and the tables that tell them which files there are.
#include "base/codec/codec.h"
#include "base/codec/json.h"
#include "base/codec/object_codec.h"
#include "content/tool/builder.h"
#include "common/rules/game_table.h"
#include "content/tool/sources/slip.h"

namespace content {

using base::Value;

const std::string kLevels = "res/world/gamelevel/";

// A pack is a list of finished files and folders, or a record of what it alone brings, with the
// sources.
std::vector<Builder::InPack> Builder::FilesIn(const Value& pack) const {
  std::vector<InPack> files;
  const auto add = [&](const std::string& path, const std::string& source) {
    const bool isMade = !target_.MadeAt(path).empty();
    files.push_back({path, isMade ? folder_.Read(path) : sources_.Read(source)});
    if (!files.back().bytes) throw Slip("there is no " + path + " for a pack", path);
  };
  if (pack.isRecord()) {
    for (const auto& [path, source] : pack.entries()) add(std::string(path), source.toText());
    return files;
  }
  for (const Value& place : pack.items()) {
    for (const std::string& path : target_.MadeAt(place.toText())) add(path, "");
  }
  return files;
}

// {path ending in "/", name, bytearray, zip} for each file, behind the length of the whole.
void Builder::Packs() {
  for (const auto& [name, entry] : plan_["packs"].entries()) {
    const std::string pack = "packs/all/" + std::string(name) + ".pack";
    const std::vector<InPack> files = FilesIn(entry);
    std::string how;
    for (const InPack& file : files) how += file.path + base::Md5Bytes(file.bytes->view());
    target_.Make({pack}, {}, how, [&] {
      Value list = Value::List();
      for (const InPack& file : files) {
        const auto bytes = base::MakeRef<base::Bytes>(file.bytes->view());
        base::Deflate(*bytes);
        list.Push(Value::Record({{"path", FolderOf(file.path)},
                                 {"name", file.path.substr(file.path.rfind('/') + 1)},
                                 {"bytearray", bytes},
                                 {"zip", "zlib"}}));
      }
      const auto object = base::WriteObject(list);
      base::Bytes whole;
      whole.WriteU32(static_cast<std::uint32_t>(object->size() + 4));
      whole.Write(object->span());
      target_.Write(pack, whole.view());
    });
  }
}

// Folders without which a stage cannot begin: its level, its scenes, and all who may come.
std::set<std::string> Builder::PlacesOf(const std::string& level) const {
  const Value data = base::ParseJson(folder_.Read(level + "data")->view());
  std::set<std::string> places = {level};
  const auto add = [&](const std::string& place) {
    if (!target_.MadeAt(place).empty()) places.insert(place);
  };
  add("res/world/scene/" + data["gameLevel"]["scene"]["id"].toText() + "/");
  for (const Value& opponent : data["monsters"].items()) add(opponent["url"].toText() + "/");
  for (const std::string& file : target_.MadeAt(level)) {
    if (!file.ends_with("/taskList.cft")) continue;
    const Value film = base::ParseJson(folder_.Read(file)->view());
    for (const Value& step : film["list"].items()) {
      const std::string name = step["sourceName"].toText() + "/";
      add((step["action"].text() == "addGedouAddScene" ? "res/world/scene/" : "res/world/role/") +
          name);
    }
  }
  return places;
}

// The server puts its own address in the place of BASE.
void Builder::Lists() {
  Value all = Value::Record(), packs = Value::Record(), tables = Value::Record();
  for (const auto& [name, files] : plan_["packs"].entries()) {
    const std::string pack(name);
    packs.Set(pack, Value::Record({{"all_url", pack + ".pack"},
                                   {"all_size", folder_.Size("packs/all/" + pack + ".pack")}}));
    for (const InPack& file : FilesIn(files)) {
      const std::uint64_t size = file.bytes->size();
      all.Set(
          file.path,
          Value::Record(
              {{"packID", pack}, {"all_size", size}, {"android_size", size}, {"ios_size", size}}));
    }
  }
  packs.Set(
      "urlCfg",
      Value::Record({{"url", Value::List({"BASEpacks"})},
                     {"dir", Value::Record({{"and", "all"}, {"ios", "all"}, {"all", "all"}})}}));
  // Also what ships with the program: clients fetch it again when it is damaged.
  const auto enter = [&](const std::string& name, const std::string& place) {
    Value list = tables[name].isRecord() ? tables[name] : Value::Record();
    const std::size_t before = list.size();
    for (const auto& [file, entry] : all.entries()) {
      const bool within = place.ends_with('/') && file.starts_with(place);
      if (within || file == place) list.Set(file, entry);
    }
    tables.Set(name, list);
    return list.size() > before;
  };
  for (const auto& [name, files] : plan_["lists"].entries()) {
    for (const Value& file : files.items()) {
      const std::string place = file.toText();
      if (enter(std::string(name), place)) continue;
      throw Slip(place + " is listed and lies in no pack", place);
    }
  }
  for (const std::string& data : target_.MadeAt(kLevels)) {
    const std::string level = FolderOf(data), name = NameOf(level.substr(0, level.size() - 1));
    if (data != kLevels + name + "/data") continue;  // a file of a level, or a cut-scene's
    for (const std::string& place : PlacesOf(level)) enter(name + "_res", place);
  }
  tables.Set("resAll", all);
  tables.Set("packAllNew", packs);
  const std::string version = "_" + plan_["resourceVersion"].toText() + ".json";
  for (const auto& [name, table] : tables.entries()) {
    target_.MakeText("tables/" + std::string(name) + version, base::WriteJsonPretty(table).value());
  }
}

// What a server would send to a new player lies on his device already, in the form in which it is
// kept there. Lists with an address in them are each server's own.
void Builder::ShippedTables() {
  Value versions = Value::Record();
  for (const std::string& file : target_.MadeAt("tables/")) {
    const std::string name = NameOf(file), text(folder_.Read(file)->view());
    const Value table = common::GameTable(name, text);
    const int version = table["ver"].toInt();
    if (version <= common::kNeverKept || text.find("\"BASE") != text.npos) continue;
    versions.Set(name, version);
    target_.MakeText("res/cfg/" + name + ".cfg", std::string(base::WriteObject(table)->view()));
  }
  target_.MakeText("res/cfg/cfgVer.cfg", std::string(base::WriteObject(versions)->view()));
}

}  // namespace content
