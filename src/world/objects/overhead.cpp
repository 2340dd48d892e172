// Name and life bar over his head, and the marks of his coming blows on the ground.
#include "platform/draw3d/model/animator.h"
#include "world/objects/marks/area_debug.h"
#include "world/objects/scene_object.h"
#include "world/world.h"

namespace world {

void SceneObject::UpdateName(const std::string& html,
                             const base::Ref<platform::draw2d::Container>& container) {
  if (role()) headPlate_.SetName(html, container);
}

void SceneObject::SetShowLife(bool show, const LifeBar& bar) {
  if (showLifeMode == SHOW_LIFE_MODE_NEVER) return;
  world.delay.DeleteDelayAction(std::exchange(showLifeDelayID_, 0));
  headPlate_.ShowLife(show, bar, maxLife_);
  headPlate_.ShowShare(life_, maxLife_);
  if (!show || showLifeTime == 0 || showLifeMode == SHOW_LIFE_MODE_ALLWAYS) return;
  const base::Weak<SceneObject> self(this);
  showLifeDelayID_ = world.delay.DelayCall(showLifeTime, [self] {
    if (const auto object = self.Lock()) object->SetShowLife(false);
  });
}

namespace {

// From the middle of a body, which its second joint holds, to just over its head.
double AboveMiddle(const Mesh& body) {
  constexpr double kGap = 6;
  const double top = body.bounds().max.y + kGap;
  if (!body.animator || body.animator->skeleton->joints().size() < 2) return top;
  const auto& joints = body.animator->skeleton->joints();
  return (top - (joints[0].bind * joints[1].bind).position.y) * body.scaleX;
}

}  // namespace

void SceneObject::PlaceHead() {
  if (!headPlate_.shown()) return;
  if (!visible() || !isInFrustum()) {
    headPlate_.Hide();
    return;
  }
  const FrameRecord* frame = currentData();
  const double tall = frame && frame->headNameOffset ? *frame->headNameOffset
                      : bodyList().empty()           ? 0
                                                     : AboveMiddle(*bodyList()[0]);
  const double height = (GetSkeletonPose(1).y + tall) * scaleY();
  headPlate_.Place(world.OnSurface({x(), y() + height, z()}));
}

void SceneObject::ShowAttackRange(int mode, const std::string& action) {
  rangeMarks_.Show(mode, action);
}

void SceneObject::HideAttackRange(bool resetMode) {
  rangeMarks_.Hide(resetMode);
  Dispatch(WorldEvent::HIDE_ATTACK_ARRANGE);
}

void SceneObject::SetFutureShowState(const base::Value& record) {
  if (!record.has("type")) return;
  Dispatch(WorldEvent::FUTURESHOWSTATE, record);
  if (record["hide"].toBool()) {
    HideAttackRange();
  } else {
    ShowAttackRange(record["mode"].toInt(), record["action"].textOr(""));
  }
}

void SceneObject::SetDebugShowArea(bool on) {
  areaDebug_ = on ? std::make_unique<AreaDebug>(*world.view->scene) : nullptr;
}

}  // namespace world
