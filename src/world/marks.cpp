#include "world/marks.h"

#include "platform/draw2d/texture/texture.h"
#include "platform/draw3d/shape/primitives.h"

namespace world {

using base::MakeRef;
using base::Ref;
using namespace platform::draw3d;

const Marks::Mark& Marks::Find(const std::string& name) {
  const auto known = marks_.find(name);
  if (known != marks_.end()) return known->second;
  Mark& mark = marks_[name];
  const std::string file = "res/world/role/" + name + ".atf";
  const auto texture =
      platform::draw2d::Texture::Decode(files_.Read(file), {.mipmaps = true, .file = file});
  if (texture) {
    mark.width = texture->width();
    mark.depth = texture->height();
  }
  mark.material = MakeRef<Material>(texture);
  mark.material->alphaBlending = true;
  mark.plane = MakeRef<Geometry>(Plane(float(mark.width), float(mark.depth)));
  return mark;
}

Ref<Mesh> Marks::Make(const std::string& name) {
  const Mark& mark = Find(name);
  return MakeRef<Mesh>(mark.plane, mark.material);
}

}  // namespace world
