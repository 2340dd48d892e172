// The archives that clients download, and the tables that tell them which files there are.
#include <stdexcept>

#include "base/codec/codec.h"
#include "base/codec/json.h"
#include "base/codec/object_codec.h"
#include "content/tool/builder.h"

namespace content {

using base::Value;

// {path ending in "/", name, bytearray, zip} for each file, behind the length of the whole.
void Builder::Packs() {
  for (const auto& [name, files] : plan_["packs"].entries()) {
    const std::string pack = "packs/all/" + std::string(name) + ".pack";
    std::vector<std::string> sources;
    for (const auto& [path, source] : files.entries()) sources.push_back(source.toText());
    target_.Make({pack}, sources, base::WriteJson(files).value(), [&, files = files] {
      Value list = Value::List();
      for (const auto& [path, source] : files.entries()) {
        const auto bytes = sources_.Read(source.text());
        base::Deflate(*bytes);
        list.Push(Value::Record({{"path", FolderOf(std::string(path))},
                                 {"name", std::string(path).substr(path.rfind('/') + 1)},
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

// The server puts its own address in the place of BASE.
void Builder::Lists() {
  Value all = Value::Record(), packs = Value::Record(), tables = Value::Record();
  for (const auto& [name, files] : plan_["packs"].entries()) {
    const std::string pack(name);
    packs.Set(pack, Value::Record({{"all_url", pack + ".pack"},
                                   {"all_size", folder_.Size("packs/all/" + pack + ".pack")}}));
    for (const auto& [path, source] : files.entries()) {
      const std::uint64_t size = sources_.Size(source.text());
      all.Set(
          path,
          Value::Record(
              {{"packID", pack}, {"all_size", size}, {"android_size", size}, {"ios_size", size}}));
    }
  }
  packs.Set(
      "urlCfg",
      Value::Record({{"url", Value::List({"BASEpacks"})},
                     {"dir", Value::Record({{"and", "all"}, {"ios", "all"}, {"all", "all"}})}}));
  for (const auto& [name, files] : plan_["lists"].entries()) {
    Value list = Value::Record();
    for (const Value& wanted : files.items()) {
      const std::string file = wanted.toText();
      // Also what ships with the program: clients fetch it again when it is damaged.
      if (!all.has(file)) throw std::runtime_error(file + " is listed and lies in no pack");
      list.Set(file, all[file]);
    }
    tables.Set(std::string(name), list);
  }
  tables.Set("resAll", all);
  tables.Set("packAllNew", packs);
  const std::string version = "_" + plan_["resourceVersion"].toText() + ".json";
  for (const auto& [name, table] : tables.entries()) {
    target_.MakeText("tables/" + std::string(name) + version, base::WriteJsonPretty(table).value());
  }
}

}  // namespace content
