/*
 * Gives birth to particles, moves them and draws them between two frames. Start opens the time of
 * births; Advance then moves those that live, drops the ones past their life, bears new ones and
 * reports the end once nothing is left. A particle keeps its place and age of the last frame
 * beside the present ones, and Paint blends the two. The clock is joined in OnAdded and left in
 * OnRemoved.
 */
#include "platform/draw2d/particles/particle_system.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "platform/draw2d/tree/stage.h"

namespace platform::draw2d {
namespace {

constexpr double kDegree = std::numbers::pi / 180;

Point Towards(double degrees, double length) {
  return {std::cos(degrees * kDegree) * length, std::sin(degrees * kDegree) * length};
}

// Mixes each channel by itself. `share` has to lie in 0 to 1, else a channel could spill into the
// next. From 0xFF to 0x00 at 0.25 the sum is 191.75, cut to 191.
std::uint32_t Mix(std::uint32_t from, std::uint32_t to, double share) {
  std::uint32_t colour = 0;
  for (int shift = 0; shift < 32; shift += 8) {
    const double one = from >> shift & 0xFF, other = to >> shift & 0xFF;
    colour |= static_cast<std::uint32_t>(one + (other - one) * share + 0.5) << shift;
  }
  return colour;
}

}  // namespace

ParticleSystem::ParticleSystem(const ParticleRules& rules, Ref<Texture> texture,
                               const base::Random& random)
    : rules_(rules), texture_(std::move(texture)), random_(random.Branch("particles")) {
  touchable = false;
  SetBlend(rules.blend);
}

void ParticleSystem::Start(std::optional<double> seconds) {
  runs_ = true;
  left_ = seconds.value_or(rules_.duration);
  due_ = 0;
}

// Without `clear`, those in flight go on and Advance sends the end event after the last. With it,
// running stops here and no event comes.
void ParticleSystem::Stop(bool clear) {
  left_ = 0;
  if (!clear) return;
  runs_ = false;
  particles_.clear();
  Resized();
}

// ---- Each frame

void ParticleSystem::Advance(double seconds) {
  if (!runs_) return;
  for (Particle& particle : particles_) Move(particle, seconds);
  std::erase_if(particles_, [](const Particle& one) { return one.age >= one.life; });
  if (left_ != 0) {
    // The last frame counts just up to the end of births. left_ then becomes exactly 0; a value
    // below 0 would mean births without end.
    const double time = left_ < 0 ? seconds : std::min(seconds, left_);
    // The share of a birth is carried over: with 40 in 2.4 seconds, a frame of 1/60 second adds
    // about 0.28, so the fourth frame bears the first.
    due_ += time * rules_.most / rules_.life;
    if (left_ > 0) left_ -= time;
    for (; due_ >= 1; --due_) Bear();
  }
  moved_ = frame();
  Resized();
  if (left_ != 0 || !particles_.empty()) return;
  // Set before the event, so that a listener can call Start without it being undone here.
  runs_ = false;
  Dispatch(event::kEnd);
}

double ParticleSystem::Vary(double value, double by) {
  return value + (2 * random_.next() - 1) * by;
}

ParticleSystem::Span ParticleSystem::Vary(const ParticleRules::Range& range) {
  const double from = Vary(range.value, range.vary);
  return {from, Vary(range.end, range.vary)};
}

void ParticleSystem::Bear() {
  if (count() >= rules_.most) return;
  Particle particle{};
  // A vary larger than the life could give 0 or less, and ages are divided by this.
  particle.life = std::max(Vary(rules_.life, rules_.lifeVary), rules_.life / 10);
  particle.origin = emitter;
  particle.at = {Vary(0, rules_.spread.x), Vary(0, rules_.spread.y)};
  const double angle = Vary(rules_.thrown.angle, rules_.thrown.angleVary);
  particle.speed = Towards(angle, Vary(rules_.thrown.speed, rules_.thrown.speedVary));
  particle.size = Vary(rules_.size);
  particle.turn = Vary(rules_.turn);
  if (rules_.ring) {
    particle.radius = Vary(rules_.ring->radius);
    particle.angle = random_.next() * 360;
    particle.at = Towards(particle.angle, particle.radius.from);
  }
  // One change for the colour channels at birth and at the end, so a particle is lighter or darker
  // as a whole; alpha stays.
  const double change = Vary(0, rules_.colourVary);
  const auto shade = [&](std::uint32_t colour) {
    std::uint32_t all = colour & 0xFF000000;
    for (int shift = 0; shift < 24; shift += 8) {
      const double channel = std::clamp((colour >> shift & 0xFF) + change, 0.0, 255.0);
      all |= static_cast<std::uint32_t>(channel) << shift;
    }
    return all;
  };
  particle.colour = shade(rules_.colour);
  particle.colourEnd = shade(rules_.colourEnd);
  // Paint blends from `last`, so without this a new one would seem to come from the emitter.
  particle.last = particle.at;
  particles_.push_back(particle);
}

void ParticleSystem::Move(Particle& particle, double seconds) const {
  particle.before = particle.age;
  particle.last = particle.at;
  particle.age += seconds;
  if (rules_.ring) {
    const double share = std::min(particle.age / particle.life, 1.0);
    particle.at = Towards(particle.angle + rules_.ring->turn * particle.age,
                          particle.radius.At(share));
    return;
  }
  const auto& [angle, angleVary, speed, speedVary, pull, out, round] = rules_.thrown;
  const double away = std::hypot(particle.at.x, particle.at.y);
  // Exactly on the emitter there is no direction away from it, so `pull` alone acts there.
  const Point way = away > 0 ? particle.at * (1 / away) : Point();
  particle.speed =
      particle.speed + (pull + way * out + Point{-way.y, way.x} * round) * seconds;
  particle.at = particle.at + particle.speed * seconds;
}

// ---- What is seen

Rect ParticleSystem::Measure() const {
  Rect all;
  for (const Particle& particle : particles_) {
    // The whole size to each side, not half: the corners of a square picture lie 0.71 of its size
    // from the middle, so it fits at any turn.
    const double reach = std::max({particle.size.from, particle.size.to, 1.0});
    const Point at = particle.origin + particle.at;
    all = all.Union({at.x - reach, at.y - reach, 2 * reach, 2 * reach});
  }
  return all;
}

void ParticleSystem::Paint(Painter& painter, const Look& look) const {
  if (!texture_ || !(texture_->width() > 0)) return;
  const double between = Blends(look, moved_) ? look.between : 1;
  const double tall = texture_->height() / texture_->width();
  Look flying = look;
  flying.moving = true;
  for (const Particle& particle : particles_) {
    const double age = particle.before + (particle.age - particle.before) * between;
    const double share = std::clamp(age / particle.life, 0.0, 1.0);
    const double size = particle.size.At(share);
    // Chance can bring a size below 0, which would turn the corners over.
    if (size <= 0) continue;
    const Point at =
        particle.origin + particle.last + (particle.at - particle.last) * between;
    const Matrix place =
        Matrix::Move(at.x, at.y) * Matrix::Turn(particle.turn.At(share) * kDegree);
    Corners corners = CornersOf({-size / 2, -size * tall / 2, size, size * tall});
    for (Point& corner : corners) corner = place * corner;
    painter.Draw(flying, *texture_, corners,
                 Mix(particle.colour, particle.colourEnd, share));
  }
}

void ParticleSystem::OnAdded() {
  clock_ = &stage()->clock;
  clock_->Add(Ref<ParticleSystem>(this));
}

void ParticleSystem::OnRemoved() {
  if (clock_) clock_->Remove(this);
  clock_ = nullptr;
}

}  // namespace platform::draw2d
