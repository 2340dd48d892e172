// range_marks.h
// Shows on the ground where a fighter's next blows will strike.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "platform/draw3d/scene/mesh.h"
#include "world/resources/role_descriptor.h"

namespace world {

class SceneObject;
class World;

class RangeMarks {
 public:
  explicit RangeMarks(World& world) : world_(world) {}
  ~RangeMarks() { Release(); }

  // 0: none. 1: of the action that plays, the frames to come. Any other: of the named action.
  int mode() const { return mode_; }
  void Show(int mode, const std::string& action);
  void Hide(bool resetMode);
  // For the frame that he shows. False when nothing is left to show, for the first time.
  bool Draw(SceneObject& object, int frame);
  void Release();

 private:
  void PlaceOne(std::size_t index, const Area& area);

  World& world_;
  int mode_ = 0;
  std::string action_;
  base::Ref<platform::draw3d::Node> container_;
  std::vector<base::Ref<platform::draw3d::Mesh>> planes_;
};

}  // namespace world
