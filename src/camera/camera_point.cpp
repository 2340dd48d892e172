/*
 * Keeps the camera at fixed offsets from the followed point and stretches them by a count of ticks
 * in motion.
 */
#include "camera/camera_point.h"

#include <algorithm>

#include "world/objects/scene_object.h"
#include "world/world.h"

namespace camera {

void CameraPoint::Update(const Vector& at, bool, bool) {
  constexpr int kMost = 50;
  int back = 0;
  if (const auto hero = world_.master.Lock()) {
    const bool moves = hero->IsMoving();
    // Counts only while motion is the same as a tick ago; at 50 the camera stands 500 behind and
    // 145 high.
    if (moves == moveState_) stateFrame_ = std::clamp(stateFrame_ + (moves ? 1 : -1), 0, kMost);
    moveState_ = moves;
    back = stateFrame_;
  }
  SetPosition({at.x - 400 - 2 * back, 120 + 0.5 * back, 0.33 * at.z}, true);
  SetLookAt({at.x + 1000, 50, at.z});
}

}  // namespace camera
