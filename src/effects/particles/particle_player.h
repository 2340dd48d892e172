// particle_player.h
// All particle effects: reads each once, the newest wish first, and plays them any number of times.
//
//   player.Preload({"hit", "hitHeavy"}, {this, &Stage::OnParticles});
//   player.Play({.name = "hit"});
#pragma once

#include <map>
#include <memory>

#include "base/events/callback.h"
#include "effects/particles/super_particle.h"
#include "effects/surroundings.h"

namespace effects {

class ParticlePlayer {
 public:
  explicit ParticlePlayer(const Surroundings& around);
  ~ParticlePlayer() { Clear(); }

  // Answers once, whatever fails; inside the call when all are there already.
  void Preload(const std::vector<std::string>& names, base::Callback<> done);
  // Null for an effect that this device does not play. One that is not there yet begins later.
  base::Ref<SuperParticle> Play(SuperParticle::Settings settings);
  // 1 is normal: slow motion.
  void SetSpeed(double speed);
  double speed() const { return speed_; }
  // The stage is over: all end, and nobody is answered any more.
  void Clear();

  // ---- For those that play.
  const base::Ref<ParticleGroup>& Find(const std::string& name) const;
  bool HasFailed(const std::string& name) const;
  const base::Ref<Node>& scene() const;
  void Forget(SuperParticle& particle);
  std::size_t playing() const { return particles_.size(); }

 private:
  struct Known {
    base::Ref<ParticleGroup> effect;  // none: it is on its way, or has failed
    bool hasFailed = false;
  };
  struct List {
    std::vector<std::string> names;  // still missing
    base::Callback<> done;
  };
  struct Reading;

  bool CanPlay(const std::string& name) const;
  void Want(const std::string& name);
  void ReadNext();
  void Finish(Reading& reading);
  void Answer(const std::string& name);
  void OnFrame();

  const Surroundings& around_;
  base::Random random_;
  ParticleTables tables_;
  std::map<std::string, Known, std::less<>> effects_;
  std::vector<std::string> wanted_;  // the last one is read next
  std::vector<List> lists_;
  std::vector<base::Ref<SuperParticle>> particles_;
  double speed_ = 1;
  base::Handle<> reading_;
  base::Scope frames_;
};

}  // namespace effects
