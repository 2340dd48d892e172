/*
 * Unpacks the zip of one effect into pictures, models and a description, and looks up descriptions
 * and atlas rectangles in two tables shared by all effects. A table is loaded at the first lookup
 * that finds it empty; a load that brings nothing is tried again at the next one. Unpack needs the
 * package's name beforehand, because it strips that folder from the entries. An archive without a
 * description leaves that field untouched, and the caller can then take it from the tables.
 */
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

namespace {

void Complain(const char* what) { base::ReportError("particles", what); }

}  // namespace

void ParticleTables::ReadAtlases() {
  const auto text = files_.Read(std::string(ParticlePackage::kFolder) + "totalParticleXml.xml");
  if (!text) return Complain("particle.LoadResource.InitTotalConfig 打开xml失败");
  const auto root = base::ParseXml(text->view());
  // The conditional yields a copy of the children, which the loop keeps alive. Text that gives no
  // root yields an empty list, so the atlases stay empty and the next lookup reads again.
  for (const base::XmlNode& effect : root ? root->children : std::vector<base::XmlNode>()) {
    Atlas& atlas = atlases_[effect.name];
    for (const base::XmlNode& part : effect.children) {
      const auto number = [&](const char* key) { return part.attribute(key).toInt(); };
      atlas[part.attribute("name").textOr("")] = {double(number("x")), double(number("y")),
                                                  double(number("width")),
                                                  double(number("height"))};
    }
  }
}

void ParticleTables::ReadDescriptions() {
  const auto table = files_.Read(std::string(ParticlePackage::kFolder) + "particleAwp.awp");
  if (!table) return Complain("particle.LoadResource.InitTotalConfig 打开awp失败");
  descriptions_ = base::ReadObject(*table);
  if (!descriptions_.isRecord()) {
    Complain("particle.LoadResource.InitTotalConfig awp不是一个object");
  }
}

Value ParticleTables::Description(const std::string& name) {
  if (!descriptions_.isRecord()) ReadDescriptions();
  return descriptions_[name];
}

// The pointer leads into a map whose entries do not move when others are added, so a package may
// keep it as long as the tables live.
const ParticleTables::Atlas* ParticleTables::AtlasOf(const std::string& name) {
  if (atlases_.empty()) ReadAtlases();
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
    // For the package "hit", "hit/spark.atf" becomes "spark.atf", of kind "atf". An entry outside
    // the folder keeps its whole path as its key.
    if (file.starts_with(folder)) file = file.substr(folder.size());
    const std::string kind = file.substr(file.rfind('.') + 1);
    const bool isModel = kind == "awd" || kind == "ad3";
    if (kind != "awp" && kind != "atf" && !isModel) continue;
    // The description is taken without a guard, so damage there ends Unpack with an exception.
    // Pictures and models go through Guarded, one entry at a time.
    const auto take = [&] {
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
    };
    // A picture or a model is missed only where the description names it.
    kind == "awp" ? take() : void(base::Guarded("particles " + name, take));
  }
}

}  // namespace effects
