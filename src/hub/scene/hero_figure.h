// hero_figure.h
// The hero in the scene: he plays one clip at a time, 30 frames a second, with the sound and the
// effect that belong to it, and drags his shadow along.
#pragma once

#include "hub/scene/acts.h"
#include "hub/scene/hub_set.h"

namespace hub {

class HeroFigure : public base::Counted {
 public:
  static constexpr const char* kStand = "stand";

  base::Callback<> onEnd;  // of an act that is played once

  HeroFigure(const Site& place, HubSet& set, const Particles& particles)
      : place_(place), set_(set), particles_(particles) {}

  // Comes into the scene, at this x and as the pose has him.
  void Enter(const Ref<ModelItem>& model, const Value& row, const Scene::Pose& pose, int x);
  void Leave();
  void Dispose();  // with his shadow, which waits for the next one
  bool isThere() const { return bool(model_); }
  const std::string& id() const { return model_->id; }
  const Acts& acts() const { return acts_; }

  // False when he does not know it; then he goes on as he was. `Round`: again and again, heard once.
  enum class Way { Once, Round };
  bool Play(const Act& act, Way way);
  bool Stand() { return Play({.name = kStand}, Way::Round); }
  void StopSound();

  int x() const;
  void MoveTo(int x);
  void SetPose(const Scene::Pose& pose);
  void updateShadowPos();
  std::optional<Point> OnSurface() const;

 private:
  void OnFrame();
  const Ref<Mesh>& PMK() const { return model_->mesh; }

  const Site& place_;
  HubSet& set_;
  const Particles& particles_;
  Ref<ModelItem> model_;
  Acts acts_;
  Ref<Mesh> shadow_;  // made for the first hero

  Act act_;
  Way way_ = Way::Round;
  int currentFrame_ = 0, frameTotal_ = 0;
  bool heard_ = false;  // the clip has gone round
  std::string soundKey_;
  base::Handle<> frames_;
};

}  // namespace hub
