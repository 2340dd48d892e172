// camera.h
// The stage's camera. Once in each tick it works out where it is going to stand and what it is going
// to look at, from the fighter whom it follows, and glides there. This one follows along x, and its
// distance and height follow the depth at which the fighter stands. The other classes build on it.
#pragma once

#include <limits>
#include <string>
#include <vector>

#include "camera/camera_effect.h"
#include "platform/draw3d/view/camera.h"
#include "world/neighbours.h"
#include "world/scene/scene_line_set.h"

namespace script {
class DY;
}
namespace world {
class DisplayObject;
class World;
}  // namespace world

namespace camera {

using world::SceneObject;
using world::Vector;

// "Not given", for numbers that levels may leave out.
inline constexpr double kNone = std::numeric_limits<double>::quiet_NaN();

// Enters the camera classes into the world's table, by the names that levels use.
void AddCameras(world::World& world);

class Camera : public world::StageCamera {
 public:
  enum MoveType { MOVETYPE_DIRECT = 0, MOVETYPE_UNIFORM = 1 };

  explicit Camera(world::World& world);
  ~Camera() override;

  void Init(const base::Value& config) override;
  void Release() override;
  SceneObject* target() const override { return target_.get(); }
  void SetTarget(SceneObject* target) override;
  Vector position() const override { return destpos_; }
  platform::draw3d::Camera& camera3D() const override { return *camera3D_; }

  // Works out where to go from the point that it follows. `force` leaves the limits aside in x.
  virtual void Update(const Vector& followed, bool moving = false, bool force = false);

  // At once, and both destinations with it. A cut also calls `Snap` on the 3D camera.
  void SetPosition(const Vector& position, bool force = false);
  void SetLookAt(const Vector& lookAt, bool force = false);  // without `lookAtOffsetX`
  void JumpThere();                                          // a cut to where it is going
  void MoveTo(double x, double y, double z);  // whatever the limits say; `z` may be left out
  const Vector& lookAt() const { return destLookAt_; }  // with `lookAtOffsetX`
  const Vector& nowLookAtVec() const { return nowLookAt_; }
  double angle() const;  // where it looks along the ground; 270 is +z
  bool isInFrustumVec(const Vector& point) const;

  void SetNearLen(double near) { camera3D_->lens.near = float(near); }
  // Other depths, approached by `speed` in each tick. A bound that is not given stays.
  void SetCameraZMapInfo(double minZ, double maxZ, double minPlayerZ, double maxPlayerZ,
                         double speed);
  void SetMasterLook(int type) { lookType_ = type; }  // 1: an idle hero turns to his enemy
  void ScriptCallFunction(const std::string& name, const base::Value& params);

  // ---- For its effects (camera/effects), in the order in which they came.
  void AddEffect(const base::Ref<ICameraEffect>& effect);
  void DelEffect(ICameraEffect* effect);
  const std::vector<base::Ref<ICameraEffect>>& effects() const { return effects_; }
  // How far the picture stands beside where the camera is: limits and followers never hear of it.
  void SetShake(const Vector& offset);
  world::World& world() const { return world_; }

  double lookAtOffsetX = 0;
  world::SceneLineSet sceneLineSet;  // its own

  // What levels and scripts may call by name.
  static const base::PropertyTable& Properties();
  const base::PropertyTable& properties() const override { return Properties(); }

 protected:
  base::Scope* subscriptions() override;

  struct Depths {
    double minZ = kNone, maxZ = kNone, minPlayerZ = kNone, maxPlayerZ = kNone;
  };

  void SetDestPosition(Vector position, bool force = false, bool skipLines = false);
  void SetDestLookAt(Vector lookAt, bool force = false, bool skipLines = false);
  bool isLookAt() const { return nowPos_ != destpos_ || nowLookAt_ != destLookAt_; }  // on its way
  static double GetNextStep(double current, double target, double step);
  void LookFromAside(const Vector& followed);  // what a camera does whose configuration can't work
  virtual void UpdateMasterLook() {}
  void Aim();

  world::World& world_;
  base::Ref<platform::draw3d::Camera> camera3D_;
  base::Value config_;
  MoveType moveType_ = MOVETYPE_UNIFORM;
  Vector shake_;
  Vector nowPos_, destpos_, nowLookAt_, destLookAt_, nowUpAxis_{0, 1, 0};
  int lookType_ = 0;

 private:
  // As data and scripts say it.
  void UpdateAt(double x, double y, double z, bool moving, bool force) {
    Update({x, y, z}, moving, force);
  }
  void PutAt(const base::Value& position, bool force);
  void LookTo(const base::Value& lookAt, bool force);
  bool Shows(double x, double y, double z) const { return isInFrustumVec({x, y, z}); }

  // A script that was asked may have brought another camera.
  bool isThere() const { return bool(camera3D_); }
  void OnTick();
  void Move();
  void StepDepths();
  Vector Glide(const Vector& now, const Vector& to, double length) const;

  base::Weak<SceneObject> target_;
  double playerLookScaleY_ = 0.7, lookHeight_ = 0, minY_ = 0, maxY_ = 0;
  Depths depths_, destDepths_;
  double depthSpeed_ = 0;
  bool canFollow_ = true;  // the configuration has all that the depths need
  std::vector<base::Ref<ICameraEffect>> effects_;
  bool allowUpdate_ = true;
  base::Ref<script::DY> script_;  // null: none that works
  base::Handle<> ticks_;
};

}  // namespace camera
