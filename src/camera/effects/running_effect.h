// running_effect.h
// Base of the camera's effects. Each stands at the camera from its making to its release, and is
// called in every tick of the world, after the camera's own work.
#pragma once

#include "camera/camera.h"

namespace camera {

class RunningEffect : public ICameraEffect {
 public:
  void Release() final;  // once; a second call does nothing

 protected:
  explicit RunningEffect(Camera& camera) : camera_(camera) {}

  void Enter();  // takes its place at the camera, which holds it
  void Run();    // hears ticks from now on
  virtual void OnTick() = 0;
  virtual void OnRelease() {}

  // What the camera looks at, without the offset that it adds by itself.
  Vector lookAt() const { return camera_.lookAt() - Vector{camera_.lookAtOffsetX, 0, 0}; }
  // Also beyond the limits of the scene.
  void Place(const Vector& position, const Vector& lookAt);

  Camera& camera_;

 private:
  bool entered_ = false;
  base::Handle<> ticks_;
};

// The first effect of this kind that runs; null: there is none.
template <class Effect>
Effect* Running(const Camera& camera) {
  for (const auto& one : camera.effects()) {
    if (auto* effect = dynamic_cast<Effect*>(one.get())) return effect;
  }
  return nullptr;
}

}  // namespace camera
