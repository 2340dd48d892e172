// camera_fight.h
// The camera of brawler stages: follows the hero from a fixed offset, leans a little when he runs,
// and has three other views that levels switch to. While the hero rests it turns him to the enemy
// before him.
#pragma once

#include "camera/camera.h"

namespace camera {

class CameraFight : public Camera {
 public:
  static constexpr double LookAtOffset = 100;  // above his feet
  static constexpr double kOffsetX = 162, kOffsetY = -340, kOffsetZ = 629;
  enum Mode { MODE_NORMAL, MODE_ONLINE, MODE_VERTICAL, MODE_FIRSTPERSON };

  using Camera::Camera;
  void Init(const base::Value& config) override;
  void Release() override;
  void Update(const Vector& followed, bool moving = false, bool force = false) override;

  // Numbers that are not given stay as they are. Speeds are units or degrees in a tick.
  void SetOffset(double x, double y = kNone, double z = kNone, double speed = 30);
  void SetUpAxisRotation(double angle, double speed);
  void SetCameraMoveY(double value, double speed);
  // On the line through hero and `object`; none: the normal view.
  void SetOnlineMode(SceneObject* object, double offsetY = kNone, double speed = 30,
                     double angle = 0, double offsetDis = kNone);
  // The same, with whoever he fights.
  void SetDynamic(double offsetY = kNone, double speed = 30, double angle = 0,
                  double offsetDis = kNone);
  // From the side, with both in the picture.
  void SetFightMode(SceneObject* object, double offsetY = kNone, double speed = 30);
  void SetFirstPersonMode(double x, double y, double z);
  void SetDistanceAdd(double distanceAdd, double angleAdd = kNone);
  void SetCameraOffsetYAngle(double angle) { offsetYAngle_ = angle; }
  Mode mode() const { return mode_; }

  static const base::PropertyTable& Properties();
  const base::PropertyTable& properties() const override { return Properties(); }

 protected:
  void UpdateMasterLook() override;

 private:
  // As data and scripts say it; nobody: the normal view.
  void SetOnlineModeWith(const base::Ref<SceneObject>& object, double offsetY, double speed,
                         double angle, double offsetDis) {
    SetOnlineMode(object.get(), offsetY, speed, angle, offsetDis);
  }
  void SetFightModeWith(const base::Ref<SceneObject>& object, double offsetY, double speed) {
    SetFightMode(object.get(), offsetY, speed);
  }

  void UpdateOffset();
  void ShowNormal(const Vector& hero);
  void ShowOnline(const Vector& hero, bool atOnce = false);
  void ShowVertical(const Vector& hero);
  void ShowFirstPerson(const Vector& hero);
  void Turn(SceneObject* another, int lookType, double offsetY, double speed, double angle,
            double offsetDis);
  // The fighter that the view needs besides the hero; one that is gone counts at his last place.
  std::optional<Vector> AnotherPlace();
  SceneObject* FindFaced(SceneObject& hero, SceneObject*& fallback) const;
  double YawOf(const Vector& lookAt, const Vector& hero, double base) const;

  Mode mode_ = MODE_NORMAL;
  Vector offset_{kOffsetX, kOffsetY, kOffsetZ}, destOffset_ = offset_;
  double offsetSpeed_ = 30;
  double moveY_ = 0, destMoveY_ = 0, moveYSpeed_ = 0;
  double upAxisAngle_ = 0, destUpAxisAngle_ = 0, upAxisAngleSpeed_ = 0;

  base::Weak<SceneObject> another_, masterFrontObj_;
  std::optional<Vector> anotherPlace_;
  double lineAngle_ = 0, offsetYAngle_ = kNone, nowOffsetDis_ = 0.8;
  double angleAdd_ = -100, distanceAdd_ = 0.45;
};

}  // namespace camera
