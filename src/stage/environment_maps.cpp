#include "stage/environment_maps.h"

#include <algorithm>
#include <set>

#include "base/events/guarded.h"
#include "platform/draw2d/texture/texture.h"

namespace stage {

using base::MakeRef;
using base::Value;
namespace draw2d = platform::draw2d;
namespace draw3d = platform::draw3d;

void EnvironmentMaps::Load(const world::Config& level, const Value& data, base::Workers& workers,
                           std::function<void()> done) {
  std::set<std::string> names;
  const auto collect = [&names](const Value& record) {
    if (!record["diffuseTexture"].toBool()) return;
    names.insert(record["diffuseTexture"].toText());
    if (record["diffuseTextureMask"].toBool()) names.insert(record["diffuseTextureMask"].toText());
  };
  collect(data);
  collect(data["gameLevel"]["scene"]["strong"]["master"]);
  for (const auto& [key, attri] : data["monsters"].entries()) collect(attri);
  if (names.empty()) return done();

  const auto take = [this, data, done, count = names.size()](const std::string& name,
                                                             const draw2d::Picture& picture) {
    if (!picture.bitmap) base::ReportError("environment map", name + ": " + picture.error);
    envMapTexture_[name] =
        picture.bitmap ? draw2d::Texture::Make(picture.bitmap, {.mipmaps = true}) : nullptr;
    if (envMapTexture_.size() < count) return;
    const bool isWhole =
        std::ranges::all_of(envMapTexture_, [](const auto& entry) { return !!entry.second; });
    if (!isWhole) envMapTexture_.clear();
    globalEnvMapMethod_ = CreateEnvMapMethod(data);
    done();
  };
  for (const std::string& name : names) {
    loading_.Own(level.LoadPhoto(
        workers, name, [take, name](const draw2d::Picture& picture) { take(name, picture); }));
  }
}

EnvironmentMaps::Method EnvironmentMaps::CreateEnvMapMethod(const Value& record) const {
  const auto surroundings = envMapTexture_.find(record["diffuseTexture"].toText());
  if (surroundings == envMapTexture_.end()) return {};
  const bool isPlain = record["diffuseTextureMethod"].text() == "EnvMapMethod";
  const Method method = isPlain ? MakeRef<draw3d::EnvironmentMap>(surroundings->second)
                                : MakeRef<draw3d::FresnelEnvironmentMap>(surroundings->second);
  method->alpha = float(record["diffuseTextureAlpha"].numberOr(method->alpha));
  const auto mask = envMapTexture_.find(record["diffuseTextureMask"].toText());
  if (mask != envMapTexture_.end()) method->mask = mask->second;
  return method;
}

void EnvironmentMaps::Dress(world::DisplayObject& object, const Value& record) const {
  const bool mirrorsAll = record["envmap"].intOr(1) != 0;
  if (globalEnvMapMethod_ && mirrorsAll) object.AddMethod(globalEnvMapMethod_);
  if (const Method own = CreateEnvMapMethod(record)) object.AddMethod(own);
}

}  // namespace stage
