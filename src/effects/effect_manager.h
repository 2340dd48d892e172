// effect_manager.h
// Plays what roles, levels and scenes list as effect records. All that goes on ends with the stage.
//
//   effects::EffectManager effects(effects::Of(ground, world));
//
//   [{"id": "sound", "className": "res/sound/heavy.mp3"},
//    {"id": "time", "duration": 3},
//    {"id": "scene", "duration": 8, "power": 20, "type": 2}]
//
// Every record may name a chance ("rand") and conditions ("condition"). What each kind does stands
// in kinds.cpp.
#pragma once

#include "effects/effect_filter_3d.h"
#include "effects/particles/particle_player.h"
#include "effects/screen/image_effects.h"
#include "effects/screen/stelvo_effect.h"
#include "effects/super_effect.h"
#include "effects/surroundings.h"
#include "effects/time/time_slow.h"
#include "effects/time/time_stop.h"
#include "world/neighbours.h"
#include "writing/effects.h"

namespace effects {

class EffectManager : public world::Effects {
 public:
  // The world plays its effects here from now on.
  explicit EffectManager(Surroundings surroundings);
  ~EffectManager() override;

  // ---- What the world and the stage ask for.
  void Play(const base::Value& records, const world::EffectContext& context,
            base::Host* source) override;
  base::Ref<world::ParticleEffect> Start(const Particle& particle) override;
  void Preload(const std::vector<std::string>& names, base::Callback<> done) override {
    particles.Preload(names, std::move(done));
  }
  void Prepare(const std::vector<std::string>& models, bool usesPictures,
               base::Callback<> done) override;
  base::Ref<world::ScreenOverlay> ShowOverlay(const std::string& kind) override;
  void ChangeColour(const base::Ref<base::Host>& target, std::string_view name,
                    const base::Value& change) override;
  void ChangeAttri(const base::Ref<base::Host>& target, const writing::ObjectAttri& change,
                   base::Callback<> done) override;
  void IgnoreSlowMotion(bool ignored) override { timeSlow.SetIgnore(ignored); }
  bool Blink(world::SceneObject& object, double ticks, std::function<void()> done) override;
  void DeleteFilter(const std::string& id) override { filters.Delete(id); }
  void Release() override;

  // An angle that data writes as a number or by "same" and "oppo", the facing and its opposite.
  static double GetAngle(const base::Value& expression, const base::Host* source);

  // ---- For the kinds.
  const Surroundings around;
  world::World& world;
  base::Random random;
  TimeSlow timeSlow{world};
  TimeStop timeStop{world};
  EffectFilter3D filters{world};
  StelvoEffects overlays{around};
  ParticlePlayer particles{around};
  SuperEffect models{around};
  ImageEffects_vyr images{around};
  // Whatever else goes on.
  void Own(const base::Ref<base::Task>& task) { running_.Own(base::Handle<>(task)); }
  void ColourScene(const writing::SceneColor& colour);  // one at a time
  // False for a record that has been heard in this tick: a blow that meets several sounds once.
  bool IsNewSound(const base::Value& record);

 private:
  bool Passes(const base::Value& record);

  base::Scope running_;
  base::Handle<> sceneColor_;
  std::vector<base::Value> sounds_;  // of the tick
  int soundTick_ = 0;
};

}  // namespace effects
