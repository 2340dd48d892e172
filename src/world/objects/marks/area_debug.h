// area_debug.h
// Draws the boxes of a fighter's present frame: red where he strikes, green where he can be hit,
// blue for the rest.
#pragma once

#include <array>
#include <vector>

#include "platform/draw3d/scene/mesh.h"
#include "world/resources/role_descriptor.h"

namespace world {

class SceneObject;

class AreaDebug {
 public:
  explicit AreaDebug(platform::draw3d::Node& scene) : scene_(&scene) {}
  ~AreaDebug();

  void UpdateArea(const SceneObject& object);

 private:
  using Boxes = std::vector<base::Ref<platform::draw3d::Mesh>>;
  void Show(Boxes& boxes, const std::vector<Area>& areas, std::uint32_t colour,
            const SceneObject& object);

  base::Ref<platform::draw3d::Node> scene_;
  std::array<Boxes, 3> boxes_;
};

}  // namespace world
