// power_points.h
// Small lights that fly from whoever is hit to the hero, in the scene itself. All share one material,
// so they are drawn together, and those that have arrived fly again.
#pragma once

#include <vector>

#include "base/numbers/random.h"
#include "platform/draw2d/texture/texture.h"
#include "platform/draw3d/material/material.h"
#include "platform/draw3d/scene/billboard.h"
#include "world/world.h"

namespace hud {

class PowerPoints {
 public:
  PowerPoints(world::World& world, const base::Ref<platform::draw2d::Texture>& picture);
  ~PowerPoints() { layer_->RemoveFromParent(); }

  void CreatePowerPoint(const world::SceneObject& target);
  void Tick();

 private:
  struct Point {
    base::Ref<platform::draw3d::Billboard> billBoard;
    platform::draw3d::Vec3 rise;  // its own way, each time the same
    float xDown = 0, yDown = 0;
    int frame = 0;
  };
  Point Make();
  static bool Fly(Point& point, const platform::draw3d::Vec3& home);

  world::World& world_;
  base::Random random_;
  const base::Ref<platform::draw3d::Node> layer_;
  const base::Ref<platform::draw3d::Material> material_;
  std::vector<Point> flying_, resting_;
};

}  // namespace hud
