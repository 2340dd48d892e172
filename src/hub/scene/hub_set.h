// hub_set.h
// The stage on which a hero stands: the shared 3D view with a camera of its own, one light from
// above, shadows, and the lines of speed before it all.
#pragma once

#include "hub/data/stage_size.h"
#include "hub/site.h"
#include "hub/scene/chouse_db.h"
#include "hub/scene/safe_load_3d.h"
#include "hub/scene/scene.h"
#include "platform/draw3d/material/method.h"
#include "platform/draw3d/scene/light.h"
#include "platform/draw3d/view/orbit_controller.h"
#include "platform/draw3d/view/view.h"

namespace hub {

class HubSet {
 public:
  HubSet(const Site& place, const HouseSourceManager& pictures);
  ~HubSet();

  platform::draw3d::View& view() const { return *view_; }
  void SetTilt(float degrees) { orbit_.SetTiltAngle(degrees); }

  // The comic look, and for heroes the light.
  void Dress(const Mesh& mesh, bool lit = true) const;
  // One that lies on the ground; none when its picture is missing.
  Ref<Mesh> NewShadow(float width, float height) const;

  // The light wanders round while somebody waits.
  void LightMove();

  void maskPMKVisible(bool on) { mask_->SetVisible(on); }

  // Who runs to the right would be cut off in the middle of the room: he fades before that.
  static float AlphaAt(float x);

 private:
  const HouseSourceManager& pictures_;
  const Ref<platform::draw3d::View> view_;
  const Ref<platform::draw3d::Camera> former_;  // of the view, which others use after the hub
  platform::draw3d::OrbitController orbit_;
  const Ref<platform::draw3d::Light> light_;
  const Ref<platform::draw3d::LightPicker> lights_;
  const std::array<Ref<platform::draw3d::Method>, 4> look_;  // everybody shares it
  const Ref<Container> mask_;
  double angle_ = 180;  // of the light, degrees
};

}  // namespace hub
