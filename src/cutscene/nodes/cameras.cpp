// Ways of the camera round a point, and shakes.
#include "cutscene/actions.h"
#include "cutscene/guide_action_use_manager.h"
#include "cutscene/reading.h"

namespace cutscene {
namespace {

class GuideGedouNewCameraModel : public StepOf<writing::NewCamera> {
 public:
  using StepOf::StepOf;

 private:
  void Start() override {
    isNew ? film.camera.Own() : film.camera.GiveBack();
    CompleteSoon();
  }
};

// Leads the camera from where it is to an orbit, or puts it there at once.
class OrbitModel : public StepOf<writing::CameraRelativeRole> {
 public:
  using StepOf::StepOf;
  void parse(const Value& entry) override {
    StepOf::parse(entry);
    orbit_ = {
        .panAngle = double(panAngle), .tiltAngle = double(tiltAngle), .distance = double(distance)};
    offset_ = PlaceOf(lookAtPosition);
  }

 protected:
  void Go() {
    if (isOrbitControl) return film.camera.GlideTo(orbit_, LengthOf(*this), Answer());
    film.camera.CutTo(orbit_);
    Complete();
  }
  void stop() override { film.camera.Rest(); }

  Orbit orbit_;
  Vector offset_;
};

// Counts from where the stage's camera stood. Only the entry's own angles are whole: so with
// nothing but 180 degrees it is exactly the picture of the fight.
class GuideGedouRotateRelativeOldCameraModel : public OrbitModel {
 public:
  using OrbitModel::OrbitModel;
  void parse(const Value& entry) override {
    OrbitModel::parse(entry);
    const Orbit& stage = film.stageOrbit;
    orbit_.panAngle += stage.panAngle;
    orbit_.tiltAngle += stage.tiltAngle;
    orbit_.distance += stage.distance;
    orbit_.lookAt = stage.lookAt + offset_;
  }

 private:
  void Start() override { Go(); }
};

// The same, and looks at somebody if he is there.
class GuideRotateCameraModel : public GuideGedouRotateRelativeOldCameraModel {
 public:
  using GuideGedouRotateRelativeOldCameraModel::GuideGedouRotateRelativeOldCameraModel;

 private:
  void Start() override {
    const auto* role = film.cast.Who(roleID);
    if (role) orbit_.lookAt = role->place() + offset_;
    Go();
  }
};

class GuideGedouRotateRelativeRoleModel : public OrbitModel {
 public:
  using OrbitModel::OrbitModel;
  void parse(const Value& entry) override {
    OrbitModel::parse(entry);
    if (!upAxisVecStr) return;
    constexpr double kRadians = 3.14159265358979323846 / 180;
    const Vector axis = PlaceOf(*upAxisVecStr);
    orbit_.upAxis = {axis.x * kRadians, 1, axis.z * kRadians};
  }

 private:
  void Start() override {
    const auto* role = film.cast.Who(roleID);
    if (!role) return Miss("there is no " + roleID);
    orbit_.lookAt = role->place() + offset_;
    Go();
  }
};

// ---- Shakes

// Bursts of four steps, each further from where it began; then the camera looks there again.
class GuideShakeCameraModel : public StepOf<writing::ShakeCamera> {
 public:
  using StepOf::StepOf;
  static constexpr char kName[] = "shakeCameraId";
  void parse(const Value& entry) override {
    StepOf::parse(entry);
    constexpr double kOffset = 6, kSpeed = 1.0 / 15;
    offset = NumberOr(offset, kOffset);
    speed = NumberOr(speed, kSpeed);
  }
  void End() {
    film.time->removeGap(gap_);
    isRun = false;
    Await(kEnd, false);
  }
  void dispose() override { film.time->removeGap(gap_); }

 private:
  void Start() override {
    const auto& orbit = film.camera.orbitController();
    if (!orbit) return Miss("the camera has no orbit yet");
    home_ = orbit->lookAt();
    bursts_ = step_ = 0;
    aside_[0] = aside_[1] = 0;
    if (times <= 0) Await(kEnd, false);
    film.sourceViewHashMap[kName] = Ref<GuideShakeCameraModel>(this);
    Burst();
  }
  void Burst() {
    constexpr int kSteps = 4;
    film.time->removeGap(gap_);
    gap_ = film.time->addGap(speed, {this, [this](double, int) { Step(); }}, kSteps,
                             {this, &GuideShakeCameraModel::EndBurst});
  }
  void Step() {
    const auto& orbit = film.camera.orbitController();
    if (!orbit) return;
    aside_[step_ % 2] = step_ % 4 < 2 ? 0 : float(offset);
    ++step_;
    orbit->SetLookAt(orbit->lookAt() + platform::draw3d::Vec3(aside_[0], aside_[1], 0));
  }
  void EndBurst() {
    const auto& orbit = film.camera.orbitController();
    if (!orbit) return Await(kEnd, false);
    orbit->SetLookAt(home_);
    if (times > 0 && ++bursts_ == times) {
      film.sourceViewHashMap.erase(kName);
      return Complete();
    }
    if (!(interval > 0)) return Burst();
    gap_ = film.time->addDelay(interval, {this, &GuideShakeCameraModel::Burst});
  }
  void stop() override { film.time->removeGap(gap_); }

  int bursts_ = 0, step_ = 0, gap_ = 0;
  platform::draw3d::Vec3 home_{0};
  float aside_[2] = {0, 0};
};

class GuideStopShakeCameraModel : public GuideBaseActionModel {
 public:
  using GuideBaseActionModel::GuideBaseActionModel;

 private:
  void Start() override {
    const auto shake = film.Find<GuideShakeCameraModel>(GuideShakeCameraModel::kName);
    if (shake) shake->End();
    Complete();
  }
};

constexpr ActionRow kCameraActions[] = {
    {"newCamera", Make<GuideGedouNewCameraModel>},
    {"cameraRelativeOld", Make<GuideGedouRotateRelativeOldCameraModel>},
    {"rotateCamera", Make<GuideRotateCameraModel>},
    {"cameraRelativeRole", Make<GuideGedouRotateRelativeRoleModel>},
    {"shakeCamera", Make<GuideShakeCameraModel>},
    {"stopShakeCamera", Make<GuideStopShakeCameraModel>},
};

}  // namespace

ActionTable CameraActions() { return kCameraActions; }

}  // namespace cutscene
