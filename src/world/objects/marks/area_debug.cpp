#include "world/objects/marks/area_debug.h"

#include "platform/draw3d/material/material.h"
#include "platform/draw3d/shape/primitives.h"
#include "world/fight/hit_boxes.h"
#include "world/objects/scene_object.h"

namespace world {

using base::MakeRef;
using namespace platform::draw3d;

AreaDebug::~AreaDebug() {
  for (const Boxes& boxes : boxes_) {
    for (const auto& box : boxes) box->RemoveFromParent();
  }
}

void AreaDebug::UpdateArea(const SceneObject& object) {
  for (const Boxes& boxes : boxes_) {
    for (const auto& box : boxes) box->visible = false;
  }
  const FrameRecord* frame = object.currentData();
  if (!frame) return;
  Show(boxes_[0], frame->attack_area, 0xFF0000, object);
  Show(boxes_[1], frame->defence_area, 0x00FF00, object);
  Show(boxes_[2], frame->none_area, 0x0000FF, object);
}

void AreaDebug::Show(Boxes& boxes, const std::vector<Area>& areas, std::uint32_t colour,
                     const SceneObject& object) {
  for (std::size_t i = 0; i < areas.size(); ++i) {
    if (i == boxes.size()) {
      const auto material = MakeRef<Material>(colour);
      material->SetAlpha(0.35f);
      boxes.push_back(MakeRef<Mesh>(MakeRef<Geometry>(Box(1, 1, 1)), material));
      boxes[i]->showBounds = true;
      scene_->Add(boxes[i]);
    }
    const common::Box box = GetArea(areas[i], object.scaleX(), TurnOf(object));
    const Vector at = box.center + object.place();
    boxes[i]->SetPosition({float(at.x), float(at.y), float(at.z)});
    boxes[i]->SetScale({float(box.size.x), float(box.size.y), float(box.size.z)});
    boxes[i]->rotationY = float(object.actionAngle() + areas[i].rotationY);
    boxes[i]->visible = true;
  }
}

}  // namespace world
