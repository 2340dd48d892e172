// Particle effects at a place of the world. One is over when it is stopped, also where it has long
// burnt out.
#include "cutscene/actions.h"
#include "cutscene/guide_action_use_manager.h"
#include "cutscene/reading.h"
#include "effects/particles/particle_player.h"

namespace cutscene {
namespace {

class GuidePlayParticleModel : public StepOf<writing::PalyParticle> {
 public:
  using StepOf::StepOf;
  void parse(const Value& entry) override {
    StepOf::parse(entry);
    place_.SetPosition({float(particleX), float(particleY), float(particleZ)});
    place_.SetScale(float(NumberOr(scale, 1)));
  }
  void End() {
    Release();
    Complete();
  }
  void dispose() override { Release(); }

 private:
  void Start() override {
    particle_ = film.theatre.particles.Play({.name = className, .place = place_});
    film.sourceViewHashMap[className] = Ref<GuidePlayParticleModel>(this);
    Await(kEnd, false);
  }
  void stop() override { Release(); }
  void Release() {
    if (film.Find<GuidePlayParticleModel>(className).get() == this)
      film.sourceViewHashMap.erase(className);
    if (const auto particle = std::exchange(particle_, {})) particle->Release();
  }

  platform::draw3d::Placement place_;
  Ref<effects::SuperParticle> particle_;
};

class GuideStopParticleModel : public StepOf<writing::StopParticle> {
 public:
  using StepOf::StepOf;

 private:
  void Start() override {
    if (const auto playing = film.Find<GuidePlayParticleModel>(className)) playing->End();
    Complete();
  }
};

constexpr ActionRow kParticleActions[] = {
    {"palyParticle", Make<GuidePlayParticleModel>},
    {"stopParticle", Make<GuideStopParticleModel>},
};

}  // namespace

ActionTable ParticleActions() { return kParticleActions; }

}  // namespace cutscene
