#include "content/tool/build.h"

#include <fmt/format.h>

#include <set>
#include <stdexcept>

#include "base/codec.h"
#include "base/json.h"
#include "base/object_codec.h"
#include "base/text.h"
#include "content/tool/builder.h"
#include "content/tool/sheet.h"
#include "platform/draw2d/texture/picture.h"

namespace content {
namespace {

using base::Value;

std::string NameOf(const std::string& path) {
  const std::string file = path.substr(path.rfind('/') + 1);
  return file.substr(0, file.rfind('.'));
}

std::string FolderOf(const std::string& path) { return path.substr(0, path.rfind('/') + 1); }

// Where each kind of a sheet's description goes.
std::string Literal(const std::string& text) { return "R\"xml(" + text + ")xml\""; }

}  // namespace

int Build(const std::string& sources, const std::string& target) {
  return Builder(sources, target).Run();
}

Builder::Builder(const std::string& sources, const std::string& target)
    : sources_(sources),
      folder_(target),
      target_(sources_, folder_),
      plan_(ReadJson("plan.json")) {}

int Builder::Run() {
  Files();
  Sheets();
  Library();
  Objects();
  Tables();
  Packs();
  Lists();  // these know the sizes of all files
  Constants();
  target_.Finish();
  return target_.made();
}

Value Builder::ReadJson(const std::string& source) const {
  const auto bytes = sources_.Read(source);
  if (!bytes) throw std::runtime_error("there is no source " + source);
  base::JsonError error;
  const Value value = base::ParseJsonStrict(bytes->view(), error);
  if (!error.text.empty()) {
    throw std::runtime_error(
        fmt::format("{}:{}:{}: {}", source, error.line, error.column, error.text));
  }
  return value;
}

void Builder::Files() {
  for (const auto& [to, from] : plan_["files"].entries()) {
    const std::string file(to), source(from.text());
    if (!file.ends_with('/')) {
      target_.Copy(source, file);
      continue;
    }
    for (const std::string& inner : FilesBelow(sources_, source)) {
      target_.Copy(inner, file + inner.substr(source.size()));
    }
  }
  for (const std::string& source : FilesBelow(sources_, "files/")) {
    target_.Copy(source, source.substr(std::string("files/").size()));
  }
}

// {to, from: [folder or picture…], without: [name…], rename: {name: name}, xml: file}
void Builder::Sheets() {
  for (const Value& sheet : plan_["sheets"].items()) {
    std::set<std::string> without;
    for (const Value& name : sheet["without"].items()) without.insert(name.toText());
    std::vector<std::string> sources;
    for (const Value& from : sheet["from"].items()) {
      const std::string place = "pictures/built/" + from.toText();
      const auto found = place.ends_with('/') ? FilesBelow(sources_, place)
                                              : std::vector<std::string>{place + ".png"};
      for (const std::string& picture : found) {
        if (!without.contains(NameOf(picture))) sources.push_back(picture);
      }
    }
    const std::string picture = sheet["to"].toText();
    const std::string xml = sheet["xml"].textOr(picture.substr(0, picture.rfind('.')) + ".xml");
    const std::string how = base::WriteJson(sheet).value();
    target_.Make({picture, xml}, sources, how, [&] {
      std::vector<Drawn> pictures;
      for (const std::string& source : sources) {
        const auto decoded = platform::draw2d::DecodePicture(sources_.Read(source)->span());
        if (!decoded.bitmap) throw std::runtime_error(source + ": " + decoded.error);
        pictures.push_back(
            {sheet["rename"][NameOf(source)].textOr(NameOf(source)), decoded.bitmap});
      }
      const Sheet packed = Pack(std::move(pictures));
      target_.Write(picture, platform::draw2d::EncodePng(*packed.bitmap)->view());
      target_.Write(xml, packed.xml);
    });
  }
}

// Pictures and sounds by name: a JSON file beside a picture tells frames, rate and grid.
void Builder::Library() {
  const std::string folder = "res/library/";
  std::vector<std::string> sources;
  Value catalogue = Value::Record();
  const auto enter = [&](const std::string& source, Value entry) {
    const std::string file = folder + source.substr(source.rfind('/') + 1);
    target_.Copy(source, file);
    sources.push_back(source);
    entry.Set("file", file);
    if (catalogue.has(NameOf(source))) throw std::runtime_error(NameOf(source) + " stands twice");
    catalogue.Set(NameOf(source), entry);
  };
  for (const std::string& source : FilesBelow(sources_, "pictures/built/library/")) {
    if (!source.ends_with(".png")) continue;
    const std::string words = source.substr(0, source.size() - 4) + ".json";
    Value entry = Value::Record({{"kind", "picture"}});
    if (sources_.Exists(words)) {
      sources.push_back(words);
      const Value facts = ReadJson(words);
      for (const auto& [key, value] : facts.entries()) entry.Set(key, value);
      if (entry["frames"].toInt() > 1) entry.Set("kind", "clip");
    }
    const auto size = platform::draw2d::SizeOfPicture(sources_.Read(source)->span());
    entry.Set("width", size.width / std::max(entry["frames"].intOr(1), 1));
    entry.Set("height", size.height);
    enter(source, entry);
  }
  for (const Value& sound : plan_["librarySounds"].items()) {
    enter("sounds/built/" + sound.toText() + ".mp3", Value::Record({{"kind", "sound"}}));
  }
  const std::string file = folder + "symbols.json";
  target_.Make({file}, sources, "symbols",
               [&] { target_.Write(file, base::WriteJsonPretty(catalogue).value()); });
}

void Builder::Objects() {
  for (const std::string& source : FilesBelow(sources_, "objects/")) {
    const std::string file = source.substr(8, source.size() - 8 - std::string(".json").size());
    target_.Make({file}, {source}, "object",
                 [&] { target_.Write(file, base::WriteObject(ReadJson(source))->view()); });
  }
}

void Builder::Tables() {
  for (const std::string& source : FilesBelow(sources_, "tables/")) {
    ReadJson(source);  // says where it is broken
    target_.Copy(source, source);
  }
  // The texts of the first start: the same form as a table that was fetched.
  const std::string language = "res/cfg/language.cfg";
  target_.Make({language}, {"tables/language.json"}, "object", [&] {
    target_.Write(language, base::WriteObject(ReadJson("tables/language.json"))->view());
  });
}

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

// The tables that tell clients which files there are, how large, and where to get them.
void Builder::Lists() {
  const std::string suffix = "_" + plan_["resourceVersion"].toText() + ".json";
  Value all = Value::Record(), packs = Value::Record(), tables = Value::Record();
  const auto entry = [&](const std::string& file, std::uint64_t size, const std::string& pack) {
    all.Set(
        file,
        Value::Record(
            {{"packID", pack}, {"all_size", size}, {"android_size", size}, {"ios_size", size}}));
  };
  for (const auto& [name, files] : plan_["packs"].entries()) {
    const std::string pack(name);
    packs.Set(pack, Value::Record({{"all_url", pack + ".pack"},
                                   {"all_size", folder_.Size("packs/all/" + pack + ".pack")}}));
    for (const auto& [path, source] : files.entries()) {
      entry(std::string(path), sources_.Size(source.text()), pack);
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
      if (!all.has(file)) {
        if (!folder_.Exists(file)) throw std::runtime_error(std::string(name) + " lists " + file);
        entry(file, folder_.Size(file), "");
      }
      list.Set(file, all[file]);
    }
    tables.Set(std::string(name), list);
  }
  tables.Set("resAll", all);
  tables.Set("packAllNew", packs);
  for (const auto& [name, table] : tables.entries()) {
    const std::string file = "tables/" + std::string(name) + suffix;
    const std::string text = base::WriteJsonPretty(table).value();
    target_.Make({file}, {}, text, [&] { target_.Write(file, text); });
  }
}

// The descriptions of the sheets that the program reads before it reads any file.
void Builder::Constants() {
  std::string text =
      "// sheets.h\n// Made from the content's sources. Where the pictures of each sheet lie.\n"
      "#pragma once\n\nnamespace content {\n\n"
      "struct SheetFile {\n  const char *url, *xml;\n};\n"
      "struct ScaleGrid {\n  const char* name;\n  int x, y, width, height;\n};\n\n";
  std::string list, grids;
  for (const Value& sheet : plan_["sheets"].items()) {
    const std::string constant = sheet["constant"].textOr("");
    if (constant.empty()) continue;
    const std::string picture = sheet["to"].toText();
    const auto xml = folder_.Read(picture.substr(0, picture.rfind('.')) + ".xml");
    text += fmt::format("inline constexpr char {}[] = {};\n", constant,
                        Literal(std::string(xml->view())));
    if (sheet["start"].toBool()) list += fmt::format("    {{\"{}\", {}}},\n", picture, constant);
    // Pictures that are stretched in nine parts end in "_all".
    std::string_view rest = xml->view();
    for (auto at = rest.find("_all\""); at != rest.npos; at = rest.find("_all\"")) {
      const auto from = rest.rfind('"', at) + 1;
      grids += fmt::format("    {{\"{}\", 16, 16, 16, 16}},\n", rest.substr(from, at + 4 - from));
      rest.remove_prefix(at + 5);
    }
  }
  text += "\ninline constexpr SheetFile TextureRes[] = {\n" + list + "};\n";
  text +=
      "inline constexpr ScaleGrid ScaleGridCfg[] = {\n" + grids + "};\n\n}  // namespace content\n";
  target_.Make({"sheets.h"}, {}, text, [&] { target_.Write("sheets.h", text); });
}

}  // namespace content
