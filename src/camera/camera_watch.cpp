/*
 * Draws a box on the ground round the fighters that count, aims at its middle, and steps back
 * along -z by a distance taken from its size. The followed point plays no part.
 */
#include "camera/camera_watch.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "world/objects/master.h"
#include "world/objects/monster.h"
#include "world/world.h"

namespace camera {

namespace {

// Both attack fields must be nonzero; the hero must also be visible, which is not asked of
// monsters.
bool Counts(const SceneObject& fighter) {
  const bool isHero = dynamic_cast<const world::Master*>(&fighter);
  if (!isHero && !dynamic_cast<const world::Monster*>(&fighter)) return false;
  return fighter.isAttack != 0 && fighter.isBeAttacked != 0 && (!isHero || fighter.visible());
}

}  // namespace

void CameraWatch::Update(const Vector&, bool, bool) {
  constexpr double kInfinite = std::numeric_limits<double>::infinity();
  constexpr double kHeight = 300, kLookHeight = 50, kAlone = 500, kMargin = 300;
  // The box starts inside out, so the first fighter sets both ends. If nobody counts it stays so,
  // and the camera keeps its place.
  Vector least{kInfinite, 0, kInfinite}, most{-kInfinite, 0, -kInfinite};
  world_.scene.Each([&](world::DisplayObject& object) {
    const SceneObject* fighter = object.AsSceneObject();
    if (!fighter || !Counts(*fighter)) return true;
    const Vector at = fighter->place();
    least = {std::min(least.x, at.x), 0, std::min(least.z, at.z)};
    most = {std::max(most.x, at.x), 0, std::max(most.z, at.z)};
    return true;
  });
  if (least.x > most.x) return;
  const Vector spread = most - least, middle = (least + most) * 0.5;
  const bool isLine = spread.x == 0 || spread.z == 0;
  const double wide = spread.x / std::tan(0.22 * std::numbers::pi);
  // A spread of 800 by 600 gives about 967 for the width and 600 for the depth, so 967 wins. The
  // margin keeps the camera at least 300 before the nearest fighter's z.
  const double back = isLine ? kAlone : std::max(wide, spread.z / 2 + kMargin);
  SetPosition({middle.x, kHeight, middle.z - back}, true);
  SetLookAt({middle.x, kLookHeight, middle.z});
}

}  // namespace camera
