#include "platform/draw3d/view/view.h"

#include "base/time/frames.h"
#include "platform/draw2d/texture/texture.h"
#include "platform/draw3d/model/animator_base.h"
#include "platform/draw3d/view/sight.h"

namespace platform::draw3d {

View::View() : scene(base::MakeRef<Node>()) {
  auto camera = base::MakeRef<Camera>();
  camera->z = -3500;
  camera->lens.far = 50000;
  SetCamera(std::move(camera));
}

View::~View() = default;

void View::SetCamera(Ref<Camera> camera) {
  if (camera_ == camera) return;
  camera_ = std::move(camera);
  camera_->aspect = area_.aspect();
  camera_->Snap();
}

void View::SetArea(const Area& area) {
  area_ = area;
  camera_->aspect = area.aspect();
}

Projected View::Project(Vec3 point) const {
  const Projected place = camera_->Project(point);
  return {(place.x + 1) / 2 * area_.width, (place.y + 1) / 2 * area_.height, place.depth};
}

Vec3 View::Unproject(Projected place) const {
  return camera_->Unproject(
      {place.x / area_.width * 2 - 1, place.y / area_.height * 2 - 1, place.depth});
}

void View::BeginFrame() {
  scene->BeginFrame();
  if (!scene->Contains(*camera_)) camera_->root().BeginFrame();
}

void View::EndFrame() { AnimatorBase::AdvanceAll(base::Frames::kFrameMs); }

void View::Show(Sight& sight, float blend) const {
  sight.Gather(*scene, *camera_, blending ? blend : 1);
}

}  // namespace platform::draw3d
