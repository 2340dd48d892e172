#include "camera/effects/running_effect.h"

#include "world/world.h"

namespace camera {

void RunningEffect::Enter() {
  entered_ = true;
  camera_.AddEffect(base::Ref<ICameraEffect>(this));
}

void RunningEffect::Run() {
  if (!entered_) return;  // its camera is no longer there
  ticks_ = camera_.world().scene.Listen(world::WorldEvent::ENTER_FRAME,
                                        {this, [this](base::Event&) { OnTick(); }});
}

void RunningEffect::Release() {
  if (!std::exchange(entered_, false)) return;
  const base::Ref<RunningEffect> keep(this);
  ticks_.Cancel();
  camera_.DelEffect(this);
  OnRelease();
}

void RunningEffect::Place(const Vector& position, const Vector& lookAt) {
  camera_.SetPosition(position, true);
  camera_.SetLookAt(lookAt, true);
}

}  // namespace camera
