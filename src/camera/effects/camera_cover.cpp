/*
 * Finds or makes the scene object for an effect model, shows it, and in each tick moves it to a
 * point just before the lens with the lens's x and y rotation. Release only hides the object, so a
 * later cover with the same id finds it again.
 */
#include "camera/effects/camera_cover.h"

#include "world/objects/things/effect_object.h"
#include "world/world.h"

namespace camera {

namespace {

base::Ref<world::DisplayObject> ObjectOf(world::World& world, const std::string& effectID) {
  const std::string id = "camera_effect_" + effectID;
  if (auto* known = world.scene.GetObject(id)) return base::Ref<world::DisplayObject>(known);
  const auto object = base::MakeRef<world::EffectObject>(world);
  object->id = id;
  object->SetURL(
      world::SceneManager::GetResourcePath(world::SceneManager::OBJECTTYPE_EFFECT, effectID));
  world.scene.AddObject(object);
  return object;
}

}  // namespace

CameraCover::CameraCover(Camera& camera, const std::string& effectID, double ticks)
    : RunningEffect(camera), left_(ticks) {
  // This must come before the new object is shown: with the same effectID both share one object,
  // and a later release would hide it again.
  if (CameraCover* running = Running<CameraCover>(camera)) running->Release();
  object_ = ObjectOf(camera.world(), effectID);
  object_->SetVisible(true);
  Enter();
  Run();
}

void CameraCover::OnTick() {
  // With 3 ticks it is placed three times and released on the fourth.
  if (left_-- <= 0) return Release();
  constexpr float kBeyondNear = 1;
  const auto& lens = camera_.camera3D();
  // One unit beyond the near plane, since anything nearer would be clipped.
  const auto at = platform::draw3d::TransformPoint(lens.SceneTransform(),
                                                   {0, 0, lens.lens.near + kBeyondNear});
  object_->SetX(at.x);
  object_->SetY(at.y);
  object_->SetZ(at.z);
  object_->pointer->rotationX = lens.rotationX;
  object_->pointer->rotationY = lens.rotationY;
}

void CameraCover::OnRelease() {
  if (object_->valid()) object_->SetVisible(false);
}

}  // namespace camera
