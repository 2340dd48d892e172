/*
 * Loads effect packages one at a time, builds one shared ParticleGroup from each, and drives the
 * particles in play. A wish passes from Want to ReadNext, which unpacks the archive on a worker;
 * Finish then builds the group, and Answer calls back the lists that were waiting for it. effects_
 * keeps the state of a name: on its way, there, or failed. Particles are not told when their
 * effect arrives: OnFrame advances them, and they look it up themselves.
 */
#include "effects/particles/particle_player.h"

#include <algorithm>

#include "base/events/guarded.h"
#include "base/text/safe_path.h"
#include "platform/draw2d/texture/texture.h"
#include "world/world.h"

namespace effects {

using base::MakeRef;
using base::Ref;

// One package on its way.
struct ParticlePlayer::Reading {
  ParticlePackage package;
  Ref<base::Bytes> archive;
  // Empty means that all went well. Set on the way, it is thrown again in Finish, so that all
  // failures are reported and marked in one place.
  std::string error;
};

ParticlePlayer::ParticlePlayer(const Surroundings& around)
    : around_(around), random_(around.random.Branch("particles")), tables_(around.world.files) {
  frames_.Own(around.world.time.frames.EveryFrame([this] { OnFrame(); }));
}

const Ref<Node>& ParticlePlayer::scene() const { return around_.world.view->scene; }

bool ParticlePlayer::CanPlay(const std::string& name) const {
  return base::SafeName(name) && around_.world.tier.ParticleCouldPlay(name);
}

// ---- Reading

void ParticlePlayer::Preload(const std::vector<std::string>& names, base::Callback<> done) {
  List list{.done = std::move(done)};
  for (const std::string& name : names) {
    // A failed effect has no group, so Find gives null and it is read again here. Names that
    // cannot play or are there already are not waited for.
    if (!CanPlay(name) || Find(name)) continue;
    Want(name);
    list.names.push_back(name);
  }
  if (list.names.empty()) return list.done();
  lists_.push_back(std::move(list));
}

void ParticlePlayer::Want(const std::string& name) {
  const auto known = effects_.find(name);
  if (known != effects_.end() && !known->second.hasFailed) return;  // on its way
  // The fresh entry clears hasFailed, so a particle that waits for this name goes on waiting
  // instead of ending.
  effects_[name] = {};
  wanted_.push_back(name);
  ReadNext();
}

void ParticlePlayer::ReadNext() {
  // While one package is read, the others pile up in wanted_. Wishes for a, b and c, made while a
  // is still being read, are read in the order a, c, b.
  if (reading_.active() || wanted_.empty()) return;
  const auto reading = std::make_shared<Reading>();
  reading->package.name = wanted_.back();
  wanted_.pop_back();
  const std::string path = ParticlePackage::kFolder + reading->package.name + "/particle.zip";
  reading->archive = around_.world.files.Read(path);
  if (!reading->archive) reading->error = "particle.LoadResource() 获取文件失败" + path;
  // The first function touches only `reading`, which both functions share; the player's own
  // members are left to the second.
  reading_ = around_.world.time.workers.Run(
      [reading] {
        if (!reading->archive) return;
        try {
          reading->package.Unpack(reading->archive);
        } catch (const std::exception& fault) {
          reading->error = fault.what();
        }
      },
      [this, reading] {
        // Must come before Finish: a callback in there may wish for more and start the next
        // reading, which a later reset would drop. The ReadNext below then finds it active and
        // returns.
        reading_ = {};
        Finish(*reading);
        ReadNext();
      });
}

void ParticlePlayer::Finish(Reading& reading) {
  ParticlePackage& package = reading.package;
  Known& known = effects_[package.name];
  try {
    if (!reading.error.empty()) throw std::runtime_error(reading.error);
    // A description in the package itself goes before the one in the common table.
    if (package.description.isNothing()) package.description = tables_.Description(package.name);
    package.atlas = tables_.AtlasOf(package.name);
    known.effect = MakeRef<ParticleGroup>(package, random_);
    known.effect->SendTo(*around_.world.view);
  } catch (const std::exception& fault) {
    base::ReportError("particles " + package.name, fault.what());
    known.hasFailed = true;
  }
  // A failure is answered too, or the lists that name this effect would wait for ever.
  Answer(std::string(package.name));
}

// What is called back may wish for more.
void ParticlePlayer::Answer(const std::string& name) {
  std::vector<base::Callback<>> ready;
  for (List& list : lists_) {
    std::erase(list.names, name);
    if (list.names.empty()) ready.push_back(list.done);
  }
  // Finished lists leave before the first call, so a callback may change lists_ through Preload or
  // Clear while no loop runs over it. With {a, b} and {b} waiting, the answer for b leaves {a} and
  // calls the second.
  std::erase_if(lists_, [](const List& list) { return list.names.empty(); });
  for (const auto& done : ready) {
    base::Guarded("particles are ready", [&] { done(); });
  }
}

const Ref<ParticleGroup>& ParticlePlayer::Find(const std::string& name) const {
  static const Ref<ParticleGroup> none;
  const auto known = effects_.find(name);
  return known == effects_.end() ? none : known->second.effect;
}

bool ParticlePlayer::HasFailed(const std::string& name) const {
  const auto known = effects_.find(name);
  // An unknown name counts as failed, so a particle whose entry is gone ends instead of waiting.
  return known == effects_.end() || known->second.hasFailed;
}

// ---- Playing

Ref<SuperParticle> ParticlePlayer::Play(SuperParticle::Settings settings) {
  if (!CanPlay(settings.name)) return {};
  // One that has failed is not read again at every blow, only when it is preloaded again.
  if (!effects_.contains(settings.name)) Want(settings.name);
  particles_.push_back(MakeRef<SuperParticle>(*this, std::move(settings)));
  return particles_.back();
}

void ParticlePlayer::OnFrame() {
  constexpr double kFrame = 1.0 / base::Frames::kRate;
  // At speed 0.5 a frame adds half a frame to the effect's cycle but a whole one to its length.
  // While the scene is held, the length stands still and the cycle runs on.
  const double seconds = kFrame * speed_, lived = around_.world.scene.held() ? 0 : kFrame;
  // The count is taken beforehand, so a particle added during the loop first advances in the next
  // frame. The copied reference below keeps a particle alive when Forget empties its place.
  const std::size_t count = particles_.size();
  for (std::size_t i = 0; i < count; ++i) {
    if (const Ref<SuperParticle> particle = particles_[i]) particle->Advance(seconds, lived);
  }
  std::erase(particles_, nullptr);
}

// Leaves an empty place, which the next frame closes.
void ParticlePlayer::Forget(SuperParticle& particle) {
  const auto found = std::find_if(particles_.begin(), particles_.end(),
                                  [&](const auto& one) { return one.get() == &particle; });
  // Erasing here would shift the places that OnFrame is walking through. Until they are closed,
  // playing() counts the empty ones too.
  if (found != particles_.end()) *found = nullptr;
}

void ParticlePlayer::SetSpeed(double speed) {
  speed_ = speed;
  for (const Ref<SuperParticle>& particle : particles_) {
    if (particle) particle->SetSpeed(speed);
  }
}

void ParticlePlayer::Clear() {
  reading_.Cancel();
  wanted_.clear();
  lists_.clear();
  // Walks over a copy, because each Release comes back through Forget and changes particles_.
  for (const Ref<SuperParticle>& particle : std::vector(particles_)) {
    if (particle) particle->Release();
  }
  effects_.clear();
}

}  // namespace effects
