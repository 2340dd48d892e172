// Particle effects: a package for each, and the tables that all of them share.
#include <fmt/format.h>

#include <stdexcept>

#include "base/codec/json.h"
#include "base/codec/object_codec.h"
#include "base/codec/zip.h"
#include "content/tool/builder.h"
#include "content/tool/particles/describe.h"
#include "content/tool/sheet.h"
#include "content/tool/sources/expand.h"
#include "content/tool/sources/read_json.h"
#include "content/tool/sources/slip.h"
#include "platform/draw2d/texture/picture.h"

namespace content {
namespace {

using base::Value;

constexpr const char* kFolder = "res/world/Particle/";

base::Ref<base::Bytes> BytesOf(std::string_view text) {
  const auto bytes = base::MakeRef<base::Bytes>();
  bytes->Write(text);
  return bytes;
}

}  // namespace

// An effect whose source says "shared" leaves its description to the common table.
void Builder::Particles() {
  Value list = Value::List(), descriptions = Value::Record();
  std::string atlases;
  for (const std::string& source : FilesBelow(sources_, "particles/")) {
    const std::string name = NameOf(source), texture = name + ".atf";
    try {
      const Value effect = Expand(ReadJson(sources_, source));
      std::vector<std::string> sources = {source};
      for (const std::string& picture : PicturesIn(effect)) {
        sources.push_back("pictures/built/particles/" + picture + ".png");
      }
      std::vector<Drawn> pictures;
      for (std::size_t i = 1; i < sources.size(); ++i) {
        const auto bytes = sources_.Read(sources[i]);
        const std::string picture = NameOf(sources[i]);
        if (!bytes) throw Slip("there is no picture " + picture, picture, "picture");
        const auto decoded = platform::draw2d::DecodePicture(bytes->span());
        if (!decoded.bitmap) throw std::runtime_error(sources[i] + ": " + decoded.error);
        pictures.push_back({NameOf(sources[i]), decoded.bitmap});
      }
      const Packed sheet = Pack(std::move(pictures));
      const Value description = Describe(effect, texture);
      target_.Make({kFolder + name + "/particle.zip"}, sources, "particles", [&] {
        const auto picture = sources.size() == 2 ? sources_.Read(sources[1])
                                                 : platform::draw2d::EncodePng(*sheet.bitmap);
        std::vector<base::ZipEntry> entries = {{texture, picture}};
        if (!effect["shared"].toBool()) {
          entries.push_back({"particle.awp", BytesOf(base::WriteJson(description).value())});
        }
        target_.Write(kFolder + name + "/particle.zip", base::WriteZip(entries)->view());
      });
      list.Push(Value::Record({{"name", name}}));
      if (effect["shared"].toBool()) descriptions.Set(name, description);
      if (sources.size() > 2) {
        const std::size_t from = sheet.xml.find('>') + 1, to = sheet.xml.rfind("</");
        atlases += fmt::format(R"(<{0} imagePath="{0}.png">{1}</{0}>)", name,
                               sheet.xml.substr(from, to - from));
      }
    } catch (const Slip& slip) {
      throw std::runtime_error(Tell(sources_, source, slip));
    }
  }
  target_.MakeText(std::string(kFolder) + "particle.txt", base::WriteJson(list).value());
  target_.MakeText(std::string(kFolder) + "totalParticleXml.xml",
                   "<TextureAll>" + atlases + "</TextureAll>");
  target_.MakeText(std::string(kFolder) + "particleAwp.awp",
                   std::string(base::WriteObject(descriptions)->view()));
}

}  // namespace content
