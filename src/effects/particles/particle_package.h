// particle_package.h
// One particle effect as it lies on the disk: a zip with its pictures, models and, unless the common
// table has it, its description. An atlas is described in a table that all effects share.
#pragma once

#include <map>
#include <string>

#include "base/text/bytes.h"
#include "base/value/value.h"
#include "platform/draw2d/texture/bitmap.h"
#include "platform/draw3d/model/model.h"
#include "platform/storage/files.h"

namespace effects {

// Each is read at first need, and kept. One that isn't there yet is looked for again.
class ParticleTables {
 public:
  explicit ParticleTables(const platform::storage::Files& files) : files_(files) {}

  struct Rect {
    double x = 0, y = 0, width = 0, height = 0;  // pixels of the atlas
  };
  using Atlas = std::map<std::string, Rect, std::less<>>;  // by picture

  base::Value Description(const std::string& name);  // none: the package has its own
  const Atlas* AtlasOf(const std::string& name);     // null: there is none of that name

 private:
  void ReadAtlases();
  void ReadDescriptions();

  const platform::storage::Files& files_;
  base::Value descriptions_;
  std::map<std::string, Atlas, std::less<>> atlases_;
};

struct ParticlePackage {
  static constexpr char kFolder[] = "res/world/Particle/";

  std::string name;
  base::Value description;
  std::map<std::string, base::Ref<platform::draw2d::Bitmap>, std::less<>> pictures;  // by file
  std::map<std::string, platform::draw3d::Model, std::less<>> models;
  const ParticleTables::Atlas* atlas = nullptr;

  // Beside the frames. Throws what is wrong with it.
  void Unpack(const base::Ref<base::Bytes>& archive);
};

}  // namespace effects
