#include "effects/particles/particle_package.h"

#include "base/codec/json.h"
#include "base/codec/object_codec.h"
#include "base/codec/xml.h"
#include "base/codec/zip.h"
#include "base/events/error.h"
#include "base/events/guarded.h"
#include "platform/draw2d/texture/picture.h"
#include "platform/draw3d/model/checks.h"

namespace effects {

using base::Value;

// ---- The common tables

void ParticleTables::Read() {
  if (std::exchange(isRead_, true)) return;
  const std::string folder = ParticlePackage::kFolder;
  const auto complain = [](const char* what) { base::ReportError("particles", what); };
  const auto atlases = files_.Read(folder + "totalParticleXml.xml");
  if (!atlases) complain("particle.LoadResource.InitTotalConfig 打开xml失败");
  const auto root = atlases ? base::ParseXml(atlases->view()) : std::nullopt;
  for (const base::XmlNode& effect : root ? root->children : std::vector<base::XmlNode>()) {
    Atlas& atlas = atlases_[effect.name];
    for (const base::XmlNode& part : effect.children) {
      const auto number = [&](const char* key) { return part.attribute(key).toInt(); };
      atlas[part.attribute("name").textOr("")] = {double(number("x")), double(number("y")),
                                                  double(number("width")),
                                                  double(number("height"))};
    }
  }
  const auto table = files_.Read(folder + "particleAwp.awp");
  if (!table) return complain("particle.LoadResource.InitTotalConfig 打开awp失败");
  descriptions_ = base::ReadObject(*table);
  if (!descriptions_.isRecord()) {
    complain("particle.LoadResource.InitTotalConfig awp不是一个object");
  }
}

Value ParticleTables::Description(const std::string& name) {
  Read();
  return descriptions_[name];
}

const ParticleTables::Atlas* ParticleTables::AtlasOf(const std::string& name) {
  Read();
  const auto found = atlases_.find(name);
  return found == atlases_.end() ? nullptr : &found->second;
}

// ---- A package

void ParticlePackage::Unpack(const base::Ref<base::Bytes>& archive) {
  const auto zip = base::IsZip(archive->span()) ? base::Zip::Open(archive) : nullptr;
  if (!zip) throw base::DataError("no package");
  const std::string folder = name + "/";
  for (std::size_t i = 0; i < zip->names().size(); ++i) {
    std::string file = zip->names()[i];
    if (file == folder) continue;
    if (file.starts_with(folder)) file = file.substr(folder.size());
    const std::string kind = file.substr(file.rfind('.') + 1);
    const bool isModel = kind == "awd" || kind == "ad3";
    if (kind != "awp" && kind != "atf" && !isModel) continue;
    const auto bytes = zip->Read(i);
    if (!bytes) throw base::DataError(file + " is damaged");
    if (kind == "awp") {
      description = base::ParseJson(bytes->view());
    } else if (isModel) {
      using namespace platform::draw3d;
      models[file] = ReadAt(file, [&] { return DecodeModel(bytes->span()); });
    } else {
      const auto picture = platform::draw2d::DecodePicture(bytes->span());
      if (!picture.bitmap) throw base::DataError(file + ": " + picture.error);
      pictures[file] = picture.bitmap;
    }
  }
}

}  // namespace effects
