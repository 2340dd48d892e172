#include "world/objects/marks/range_marks.h"

#include "world/objects/scene_object.h"
#include "world/world.h"

namespace world {

using base::MakeRef;
using platform::draw3d::Node;

void RangeMarks::Show(int mode, const std::string& action) {
  mode_ = mode;
  action_ = action;
  if (container_) return;
  container_ = MakeRef<Node>();
  world_.view->scene->Add(container_);
}

void RangeMarks::Hide(bool resetMode) {
  if (resetMode) mode_ = 0;
  action_.clear();
  if (container_) container_->visible = false;
}

void RangeMarks::PlaceOne(std::size_t index, const Area& area) {
  if (index == planes_.size()) {
    planes_.push_back(world_.marks.Make(Marks::kArea));
    container_->Add(planes_.back());
  }
  platform::draw3d::Mesh& plane = *planes_[index];
  plane.x = float(area.box.center.x);
  plane.z = float(area.box.center.z);
  plane.scaleX = float(area.box.size.x / world_.marks.width(Marks::kArea));
  plane.scaleZ = float(area.box.size.z / world_.marks.depth(Marks::kArea));
  plane.rotationY = float(area.rotationY);
  plane.visible = true;
}

bool RangeMarks::Draw(SceneObject& object, int frame) {
  const bool isPlaying = mode_ == 1;
  const ActionRecord* action = isPlaying        ? object.currentActionData()
                               : object.role() ? object.role()->Find(action_)
                                                : nullptr;
  if (!action || !container_) return true;
  const bool wasShown = !planes_.empty() && planes_[0]->visible;
  std::size_t count = 0;
  for (std::size_t i = isPlaying ? frame + 1 : 1; i < action->frames.size(); ++i) {
    for (const Area& area : action->frames[i].attack_area) PlaceOne(count++, area);
  }
  if (count == 0) return !wasShown;
  for (std::size_t i = count; i < planes_.size(); ++i) planes_[i]->visible = false;
  const double factor = object.attackAreaFactor;
  container_->visible = true;
  container_->SetScale({float(object.scaleX() * factor), float(object.scaleY() * factor),
                        float(object.scaleZ() * factor)});
  const double ground = world_.map.data()["mapDiMianHeight"].numberOr(0);
  container_->SetPosition({float(object.x()), float(ground), float(object.z())});
  container_->rotationY = float(object.actionAngle());
  return true;
}

void RangeMarks::Release() {
  if (container_) container_->RemoveFromParent();
  container_ = {};
  planes_.clear();
}

}  // namespace world
