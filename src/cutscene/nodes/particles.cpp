// Particle effects at a place of the world. One is over when it is stopped, also where it has long
// burnt out.
#include "cutscene/actions.h"
#include "cutscene/guide_action_use_manager.h"
#include "cutscene/reading.h"
#include "effects/particles/particle_player.h"

namespace cutscene {
namespace {

class GuidePlayParticleModel : public GuideBaseActionModel {
 public:
  using GuideBaseActionModel::GuideBaseActionModel;
  void parse(const Value& entry) override {
    GuideBaseActionModel::parse(entry);
    className_ = entry["className"].textOr("");
    const auto at = [&](const char* name) { return float(entry[name].numberOr(0)); };
    place_.SetPosition({at("particleX"), at("particleY"), at("particleZ")});
    place_.SetScale(float(NumberOr(entry["scale"], 1)));
  }
  void End() {
    Release();
    Complete();
  }
  void dispose() override { Release(); }

 private:
  void Start() override {
    particle_ = film.theatre.particles.Play({.name = className_, .place = place_});
    film.sourceViewHashMap[className_] = Ref<GuidePlayParticleModel>(this);
    Await(kEnd, false);
  }
  void stop() override { Release(); }
  void Release() {
    if (film.Find<GuidePlayParticleModel>(className_).get() == this) film.sourceViewHashMap.erase(className_);
    if (const auto particle = std::exchange(particle_, {})) particle->Release();
  }

  std::string className_;
  platform::draw3d::Placement place_;
  Ref<effects::SuperParticle> particle_;
};

class GuideStopParticleModel : public GuideBaseActionModel {
 public:
  using GuideBaseActionModel::GuideBaseActionModel;
  void parse(const Value& entry) override {
    GuideBaseActionModel::parse(entry);
    className_ = entry["className"].textOr("");
  }

 private:
  void Start() override {
    if (const auto playing = film.Find<GuidePlayParticleModel>(className_)) playing->End();
    Complete();
  }
  std::string className_;
};

constexpr ActionRow kParticleActions[] = {
    {"palyParticle", Make<GuidePlayParticleModel>},
    {"stopParticle", Make<GuideStopParticleModel>},
};

}  // namespace

ActionTable ParticleActions() { return kParticleActions; }

}  // namespace cutscene
