#include "camera/effects/camera_shake.h"

namespace camera {

CameraShake::CameraShake(Camera& camera, int ticks, double power, int type,
                         const base::Random& random)
    : RunningEffect(camera), left_(ticks), power_(power), type_(type), random_(random) {
  if (CameraShake* running = Running<CameraShake>(camera)) running->Release();
  Enter();
  Run();
}

void CameraShake::OnTick() {
  if (left_ <= 0) return Release();
  --left_;
  const double aside = (random_.next() - 0.5) * power_, up = (random_.next() - 0.5) * power_;
  camera_.SetShake({type_ == TYPE_Y ? 0 : aside, type_ == TYPE_X ? 0 : up, 0});
}

}  // namespace camera
