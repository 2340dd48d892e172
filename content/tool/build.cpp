#include "content/tool/build.h"

#include <stdexcept>

#include "base/codec/json.h"
#include "base/codec/object_codec.h"
#include "content/tool/builder.h"
#include "content/tool/sources/read_json.h"
#include "content/tool/sources/slip.h"
#include "platform/draw2d/texture/picture.h"

namespace content {
namespace {

using base::Value;

constexpr std::string_view kJson = ".json";

}  // namespace

std::string PlainPath(const std::string& source) {
  const auto start = source.find('/') + 1;
  const std::size_t end = source.size() - (source.ends_with(kJson) ? kJson.size() : 0);
  return source.substr(start, end - start);
}

std::string NameOf(const std::string& path) {
  const std::string file = path.substr(path.rfind('/') + 1);
  return file.substr(0, file.rfind('.'));
}

std::string FolderOf(const std::string& path) { return path.substr(0, path.rfind('/') + 1); }

int Build(const std::string& sources, const std::string& target) {
  return Builder(sources, target).Run();
}

Builder::Builder(const std::string& sources, const std::string& target)
    : sources_(sources),
      folder_(target),
      target_(sources_, folder_),
      plan_(ReadJson(sources_, "plan.json")),
      needs_(ReadJson(sources_, "needs.json")) {}

int Builder::Run() try {
  Files();
  World();
  Objects();
  Tables();
  Particles();
  Copies();
  Sheets();
  Library();
  Packs();
  Lists();  // these know the sizes of all files
  ShippedTables();
  Constants();
  target_.Finish();
  return target_.made();
} catch (const Slip& slip) {  // those of other sources have been told with them
  throw std::runtime_error(Tell(sources_, "plan.json", slip));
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
    const bool isJson = sources_.Read(source)->view().starts_with('{');
    if (isJson) ReadJson(sources_, source);  // says where it is broken
    target_.Copy(source, source.substr(std::string("files/").size()));
  }
}

void Builder::Object(const std::string& source, const std::string& file) {
  target_.Make({file}, {source}, "object",
               [&] { target_.Write(file, base::WriteObject(ReadJson(sources_, source))->view()); });
}

void Builder::Objects() {
  for (const std::string& source : FilesBelow(sources_, "objects/"))
    Object(source, PlainPath(source));
}

void Builder::Tables() {
  for (const std::string& source : FilesBelow(sources_, "tables/")) {
    ReadJson(sources_, source);  // says where it is broken
    target_.Copy(source, source);
  }
}

// A JSON file beside a picture tells frames, rate and grid.
void Builder::Library() {
  const std::string folder = "res/library/";
  Value catalogue = Value::Record();
  const auto enter = [&](const std::string& source, Value entry) {
    const std::string file = folder + source.substr(source.rfind('/') + 1);
    target_.Copy(source, file);
    entry.Set("file", file);
    if (catalogue.has(NameOf(source))) throw Slip(NameOf(source) + " stands twice", NameOf(source));
    catalogue.Set(NameOf(source), entry);
  };
  for (const std::string& source : FilesBelow(sources_, "pictures/built/library/")) {
    if (!source.ends_with(".png")) continue;
    const std::string facts = FolderOf(source) + NameOf(source) + std::string(kJson);
    Value entry = sources_.Exists(facts) ? ReadJson(sources_, facts) : Value::Record();
    const int frames = entry["frames"].intOr(1);
    const auto size = platform::draw2d::SizeOfPicture(sources_.Read(source)->span());
    entry.Set("kind", frames > 1 ? "clip" : "picture");
    entry.Set("width", size.width / frames);
    entry.Set("height", size.height);
    enter(source, entry);
  }
  for (const Value& sound : plan_["librarySounds"].items()) {
    enter("sounds/built/" + sound.toText() + ".mp3", Value::Record({{"kind", "sound"}}));
  }
  target_.MakeText(folder + "symbols.json", base::WriteJsonPretty(catalogue).value());
}

}  // namespace content
