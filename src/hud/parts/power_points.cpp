/*
 * Moves points of light between two lists: those in flying_ are on their way, those in resting_
 * are hidden and wait for use. CreatePowerPoint takes one from rest and places it at the target,
 * Tick moves each flying point one frame on, and those that are done go back to rest. The way is
 * counted in frames, so Tick sets the speed.
 */
#include "hud/parts/power_points.h"

#include <cmath>

#include "world/objects/scene_object.h"

namespace hud {

using base::MakeRef;
using platform::draw2d::Texture;
using platform::draw3d::Vec3;

namespace {

constexpr int kPrepared = 300;  // two blows in every tick
// Frames at which each part of the way ends: it rises, slows down, sinks, and comes home.
constexpr int kRise = 10, kSlow = 20, kSink = 30, kHome = 50;
constexpr float kScale = 0.2f, kAboveHero = 50;

}  // namespace

PowerPoints::PowerPoints(world::World& world, const base::Ref<Texture>& picture)
    : world_(world),
      random_(world.random.Branch("power points")),
      layer_(MakeRef<platform::draw3d::Node>()),
      // A picture of its own: the sheet stays on the pages that the screen is drawn from.
      material_(MakeRef<platform::draw3d::Material>(
          picture ? Texture::Make(picture->ToBitmap()) : base::Ref<Texture>())) {
  material_->alphaBlending = true;
  world.view->scene->Add(layer_);
  flying_.reserve(kPrepared);
  resting_.reserve(kPrepared);
  for (int i = 0; i < kPrepared; ++i) resting_.push_back(Make());
}

PowerPoints::Point PowerPoints::Make() {
  const auto within = [&](double from, double to) {
    return float(from + random_.next() * (to - from));
  };
  const auto& picture = material_->texture;
  Point point{.billBoard = MakeRef<platform::draw3d::Billboard>(
                  material_, picture ? float(picture->width()) : 0,
                  picture ? float(picture->height()) : 0),
              .rise = {within(-2, 10), within(3, 14), within(-16, -8)},
              .xDown = within(0, 5),
              .yDown = within(0, 5)};
  // It slows down by this number, and would leave the world near 0.
  if (std::abs(point.rise.x) < 1) point.rise.x = point.rise.x < 0 ? -1 : 1;
  point.billBoard->SetScale(kScale);
  point.billBoard->visible = false;
  layer_->Add(point.billBoard);
  return point;
}

void PowerPoints::CreatePowerPoint(const world::SceneObject& target) {
  // More than 300 lights at once are allowed: a new one is made and later stays in the pool with
  // the rest.
  if (resting_.empty()) resting_.push_back(Make());
  Point& point = flying_.emplace_back(std::move(resting_.back()));
  resting_.pop_back();
  const double middle = target.bound().value_or(common::Box()).center.y;
  point.frame = 0;
  point.billBoard->visible = true;
  point.billBoard->alpha = 1;
  point.billBoard->SetPosition(
      {float(target.x()), float(target.y() + middle), float(target.z())});
  point.billBoard->Snap();
}

void PowerPoints::Tick() {
  const auto hero = world_.master.Lock();
  const bool isThere = hero && hero->role();
  const Vec3 home = isThere ? Vec3(hero->x(), hero->y() + kAboveHero, hero->z()) : Vec3();
  // std::partition calls this once for each point, which matters because Fly advances its frame.
  // Without a hero none flies, and all go to rest at once.
  const auto arrived = std::partition(flying_.begin(), flying_.end(), [&](Point& point) {
    return isThere && Fly(point, home);
  });
  for (auto point = arrived; point != flying_.end(); ++point) {
    point->billBoard->visible = false;
    resting_.push_back(std::move(*point));
  }
  flying_.erase(arrived, flying_.end());
}

bool PowerPoints::Fly(Point& point, const Vec3& home) {
  const int frame = ++point.frame;
  Vec3 place = point.billBoard->position();
  if (frame < kRise) {
    place += point.rise;
  } else if (frame < kSlow) {
    // The step shrinks with the frames and is larger for a smaller rise: with a rise of 5 it is 20
    // at frame 10 and 2 at frame 19.
    place += Vec3(10.0f * float(kSlow - frame)) / point.rise;
  } else if (frame < kSink) {
    place += Vec3(point.xDown, -point.yDown, 0);
  } else {
    // Dividing by the frames left makes it land exactly: 1/21 of the way at frame 30, all of it at
    // frame 50, even if the hero moves meanwhile. Alpha starts at 0.56 and reaches 0 at frame 44,
    // so the last stretch is unseen.
    place += (home - place) / float(std::max(kHome + 1 - frame, 1));
    point.billBoard->alpha = std::clamp(0.2f + 0.8f * float(39 - frame) / 20, 0.0f, 1.0f);
  }
  point.billBoard->SetPosition(place);
  return frame <= kHome;
}

}  // namespace hud
