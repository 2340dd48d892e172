// scene_line_set.h
// Planes across one axis of the scene. Whoever reaches one is reported; a stop line also holds him,
// so a level can keep the hero in an arena until it is won.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "common/maths/collision.h"

namespace base {
class Dispatcher;
}

namespace world {

class SceneObject;

struct SceneLine {
  std::string id;
  double param = 0;  // where it lies on its axis
  bool stop = false;

  bool IsReached(double from, double to) const { return (from - param) * (to - param) <= 0; }
};

class SceneLineSet {
 public:
  enum Axis { X, Y, Z };

  // `axis`: "x", "y" or "z". One of the same id and axis is replaced.
  void Add(std::string_view axis, const SceneLine& line);
  void Delete(const std::string& id);
  void Release() { lines_ = {}; }

  // He wants to go there on this axis; true when a line holds him.
  bool Process(SceneObject& object, Axis axis, double value) const;
  // The same for a point of the camera, whose lines lie `offset` further. What is held back in
  // `next` stays where it is in `now`.
  void ProcessCamera(base::Dispatcher& camera, const common::Vector& now, common::Vector& next,
                     double offset = 0) const;

 private:
  std::array<std::vector<SceneLine>, 3> lines_;
};

}  // namespace world
