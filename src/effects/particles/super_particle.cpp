/*
 * Runs one playing of an effect from its settings to its end. Begin makes the showing as soon as
 * the player has the effect; the constructor tries it at once, and Advance again with each frame.
 * Two times are kept: lived_ runs towards the given total, inCycle_ towards the effect's own
 * duration. Release ends the playing and sets player_ to null, which is what valid() tests.
 */
#include "effects/particles/super_particle.h"

#include <cmath>
#include <numbers>

#include "effects/particles/particle_player.h"

namespace effects {

SuperParticle::Settings SuperParticle::Of(const base::Value& record, const world::Vector& at,
                                          double angle, double offsetScale) {
  const auto number = [&](const char* key) { return record[key].numberOr(0); };
  const double radians = angle * std::numbers::pi / 180;
  const double ahead = number("x") * offsetScale, aside = number("z") * offsetScale;
  const double cos = std::cos(radians), sin = std::sin(radians);
  Settings settings{.name = record["className"].textOr(""),
                    .isShowAll = record["isShowAll"].intOr(-1)};
  // At angle 0, ahead is +x and aside is +z. With x = 10, z = 0 and angle 90, the effect lies 10
  // below `at` in z.
  settings.place.SetPosition({float(at.x + ahead * cos + aside * sin),
                              float(at.y + number("y") * offsetScale),
                              float(at.z - ahead * sin + aside * cos)});
  // Exactly turned round, an effect would lie on its back.
  constexpr double kRound = 180, kNearlyRound = 179;
  // 180 is turned into 179, and for both values the sign of rotationZ changes. Other angles pass
  // unchanged.
  const bool isRound = angle == kRound || angle == kNearlyRound;
  settings.place.SetRotation({float(number("rotationX")), float(isRound ? kNearlyRound : angle),
                              float(isRound ? -number("rotationZ") : number("rotationZ"))});
  const double scale = number("scale");
  settings.place.SetScale(float(scale == 0 ? 1 : scale));
  return settings;
}

SuperParticle::SuperParticle(ParticlePlayer& player, Settings settings)
    : player_(&player), settings_(std::move(settings)) {
  Begin();
}

bool SuperParticle::Begin() {
  if (effect_) return true;
  effect_ = player_->Find(settings_.name);
  if (!effect_) return false;
  showing_ = effect_->Show(settings_.isShowAll);
  // Assigns only the placement part of the node and leaves the rest of it as Show made it.
  static_cast<platform::draw3d::Placement&>(*showing_.node) = settings_.place;
  (settings_.container ? settings_.container : player_->scene())->Add(showing_.node);
  // Alpha and speed may have been set before there was a showing, so they are brought in now,
  // before the clock starts.
  SetAlpha(alpha_);
  SetSpeed(player_->speed());
  showing_.clock->Start();
  return true;
}

void SuperParticle::Advance(double seconds, double lived) {
  // Waiting for the effect counts as well: with a total of 2, one that arrives after 0.5 seconds
  // is shown for 1.5.
  lived_ += lived;
  if (settings_.total && lived_ >= *settings_.total) return Release();
  if (!effect_) {
    if (!Begin() && player_->HasFailed(settings_.name)) Release();
    return;
  }
  inCycle_ += seconds;
  // A duration below 0 has no end of its own, so only the total or a Release from outside ends it.
  if (effect_->duration() < 0 || inCycle_ < effect_->duration()) return;
  if (!settings_.total) return Release();
  inCycle_ = 0;
  showing_.clock->SetTime(0);
}

void SuperParticle::SetAlpha(double alpha) {
  alpha_ = alpha;
  for (const auto& layer : showing_.layers) layer->alpha = static_cast<float>(alpha);
}

void SuperParticle::SetSpeed(double speed) {
  if (showing_.clock) showing_.clock->speed = speed * effect_->speed();
}

void SuperParticle::Release() {
  // Emptying player_ first makes a second Release do nothing.
  ParticlePlayer* const player = std::exchange(player_, nullptr);
  if (!player) return;
  // Forget may drop the last other reference, and this one keeps the object alive until the
  // function is left.
  const base::Ref<SuperParticle> keep(this);
  if (showing_.clock) showing_.clock->Stop();
  if (showing_.node) showing_.node->RemoveFromParent();
  showing_ = {};
  player->Forget(*this);
}

}  // namespace effects
