/*
 * Tests a move along one axis against the lines kept for that axis, and dispatches `SCENE_LINE`
 * with the id of each one reached. An object is halted through its own stop method, while a camera
 * point has its coordinate put back. Both walk a copy of the lines, so a listener may add or
 * delete some meanwhile.
 */
#include "world/scene/scene_line_set.h"

#include <algorithm>

#include "world/objects/scene_object.h"

namespace world {

using common::Vector;

namespace {

// Both tables are indexed by `Axis` and must keep its order.
constexpr double Vector::*kAxes[] = {&Vector::x, &Vector::y, &Vector::z};
constexpr void (SceneObject::*kStops[])() = {&SceneObject::StopX, &SceneObject::StopY,
                                             &SceneObject::StopZ};

}  // namespace

void SceneLineSet::Add(std::string_view axis, const SceneLine& line) {
  // Any other axis name is dropped silently; "y" gives index 1.
  if (axis.size() != 1 || axis[0] < 'x' || axis[0] > 'z') return;
  auto& lines = lines_[axis[0] - 'x'];
  const auto known = std::find_if(lines.begin(), lines.end(),
                                  [&](const SceneLine& other) { return other.id == line.id; });
  if (known == lines.end()) {
    lines.push_back(line);
  } else {
    *known = line;
  }
}

void SceneLineSet::Delete(const std::string& id) {
  for (auto& lines : lines_) {
    std::erase_if(lines, [&](const SceneLine& line) { return line.id == id; });
  }
}

bool SceneLineSet::Process(SceneObject& object, Axis axis, double value) const {
  const double now = object.place().*kAxes[axis];
  // Touching counts: for a line at 100, a move from 90 to 100 reaches it, and so does any move
  // that starts at 100.
  const auto isReached = [&](const SceneLine& line) { return line.IsReached(now, value); };
  if (std::none_of(lines_[axis].begin(), lines_[axis].end(), isReached)) return false;
  const auto stop = kStops[axis];
  bool isHeld = false;
  const auto lines = lines_[axis];  // who hears of a line may take it away
  for (const SceneLine& line : lines) {
    if (!isReached(line)) continue;
    // One stop is enough, but the remaining reached lines are still reported.
    if (line.stop && !isHeld) {
      (object.*stop)();
      isHeld = true;
    }
    object.Dispatch(WorldEvent::SCENE_LINE, line.id);
  }
  return isHeld;
}

void SceneLineSet::ProcessCamera(base::Dispatcher& camera, const Vector& now, Vector& next,
                                 double offset) const {
  for (int axis = X; axis <= Z; ++axis) {
    double& value = next.*kAxes[axis];
    const double from = now.*kAxes[axis], to = value;
    for (SceneLine line : std::vector(lines_[axis])) {
      // Shifts only the copy: a line at 100 with offset 20 is tested at 120, and the stored one
      // stays at 100.
      line.param += offset;
      if (!line.IsReached(from, to)) continue;
      // Later lines are still tested against `to`, the place first wanted, so holding the point
      // hides none of them.
      if (line.stop) value = from;
      camera.Dispatch(WorldEvent::SCENE_LINE, line.id);
    }
  }
}

}  // namespace world
