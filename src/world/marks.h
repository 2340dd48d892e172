// marks.h
// What is painted on the ground: shadows, the reach of a blow, the hero's arrow. All objects share
// the pictures; each is read when it is first needed.
#pragma once

#include <map>
#include <string>

#include "platform/draw3d/material/material.h"
#include "platform/draw3d/scene/mesh.h"
#include "platform/storage/files.h"

namespace world {

class Marks {
 public:
  static constexpr char kShadow[] = "shadow", kArea[] = "area", kMoveDir[] = "movedir";

  explicit Marks(const platform::storage::Files& files) : files_(files) {}

  // A new mesh of the mark's own size; it shows nothing when the picture is missing.
  base::Ref<platform::draw3d::Mesh> Make(const std::string& name);
  double width(const std::string& name) { return Find(name).width; }
  double depth(const std::string& name) { return Find(name).depth; }

 private:
  struct Mark {
    base::Ref<platform::draw3d::Material> material;
    base::Ref<platform::draw3d::Geometry> plane;
    double width = 1, depth = 1;
  };
  const Mark& Find(const std::string& name);

  const platform::storage::Files& files_;
  std::map<std::string, Mark> marks_;
};

}  // namespace world
