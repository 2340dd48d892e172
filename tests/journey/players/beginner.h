// beginner.h
// Plays a fight as somebody does who has just found the keys: runs towards the nearest enemy and
// strikes. Where nobody is left he follows the arrow at his feet: he doesn't know the level. One
// who has learnt a little steps out of ground that is marked for a blow.
//
//   Beginner beginner(driver, fights.world);
//   while (…) { beginner.Act(); driver.Step(); }
#pragma once

#include <cmath>
#include <numbers>

#include "tests/journey/players/scripted_player.h"

class Beginner : public ScriptedPlayer {
 public:
  enum class Habit { Stands, Strikes, StepsAside, PicksUp };

  Beginner(platform::app::Driver& driver, world::World& world, Habit habit = Habit::Strikes)
      : ScriptedPlayer(driver, world), habit_(habit) {}

  void Act() {
    const auto hero = world_.master.Lock();
    if (!hero || habit_ == Habit::Stands) return Rest();
    if (const auto way = habit_ == Habit::StepsAside ? WayOut(*hero) : std::nullopt) {
      Hold('I', false);
      return Run(way->x, way->z, 5, 5);
    }
    const world::SceneObject* enemy = Nearest([&](const world::SceneObject& other) {
      return std::optional(std::hypot(other.x() - hero->x(), other.z() - hero->z()));
    });
    const auto coin = habit_ == Habit::PicksUp ? Coin(*hero, enemy) : std::nullopt;
    if (coin) return Run(coin->x, coin->z, 5, 5);
    const world::Vector way = enemy ? enemy->place() - hero->place() : Arrow(*hero);
    const double x = way.x, z = way.z;
    Run(x, z, 90, 35);
    const bool strikes = enemy && std::abs(x) < 170 && std::abs(z) < 60;
    Hold('I', strikes && ++frame_ % 8 < 3);
  }

 private:
  static world::Vector Arrow(const world::SceneObject& hero) {
    constexpr double kFar = 500;
    for (const auto& mark : hero.shadowContain->children()) {
      if (mark->name != "arrow") continue;
      const double angle = mark->rotationY * std::numbers::pi / 180;
      return {kFar * std::cos(angle), 0, -kFar * std::sin(angle)};
    }
    return {};
  }
  // The way to one that lies nearer than his enemy stands.
  std::optional<world::Vector> Coin(const world::SceneObject& hero,
                                    const world::SceneObject* enemy) const {
    const auto far = [](const world::Vector& way) { return std::hypot(way.x, way.z); };
    double least = enemy ? far(enemy->place() - hero.place()) : 1e9;
    std::optional<world::Vector> way;
    world_.scene.Each([&](world::DisplayObject& object) {
      const world::Vector there = object.place() - hero.place();
      if (!object.id.starts_with("coin") || far(there) >= least) return true;
      least = far(there);
      way = there;
      return true;
    });
    return way;
  }
  // So far from where he wants to be he stops.
  void Run(double x, double z, double nearX, double nearZ) {
    Hold('D', x > nearX);
    Hold('A', x < -nearX);
    Hold('W', z > nearZ);
    Hold('S', z < -nearZ);
  }
  // Off the ground that is marked for a blow, by the shortest way; no way at all when he stands
  // beside it and waits. Nothing when no such blow is to come.
  std::optional<world::Vector> WayOut(const world::SceneObject& hero) const {
    std::optional<world::Vector> best;
    EachOpponent([&](const world::SceneObject& other) {
      if (!other.action().starts_with("K")) return;
      const double angle = other.actionAngle() * std::numbers::pi / 180;
      const world::Vector ahead{std::cos(angle), 0, -std::sin(angle)}, left{-ahead.z, 0, ahead.x};
      const world::Vector from = hero.place() - other.place();
      const double along = from.Dot(ahead), aside = from.Dot(left);
      const auto& frames = other.currentActionData()->frames;
      for (std::size_t i = std::size_t(other.currentFrame()) + 1; i < frames.size(); ++i) {
        for (const world::Area& area : frames[i].attack_area) {
          constexpr double kBody = 60;
          const world::Vector middle = area.box.center, half = area.box.size * 0.5;
          const double ways[] = {
              middle.x + half.x + kBody - along, middle.x - half.x - kBody - along,
              middle.z + half.z + kBody - aside, middle.z - half.z - kBody - aside};
          if (!best) best = world::Vector{};
          if (ways[0] < 0 || ways[1] > 0 || ways[2] < 0 || ways[3] > 0) continue;
          for (int side = 0; side < 4; ++side) {
            const world::Vector way = (side < 2 ? ahead : left) * ways[side];
            const bool isShorter = *best == world::Vector{} || way.Dot(way) < best->Dot(*best);
            if (isShorter && IsOpen(hero, hero.place() + way)) best = way;
          }
        }
      }
    });
    return best;
  }
  bool IsOpen(const world::SceneObject& hero, const world::Vector& to) const {
    return world_.map.IsArrived(to.x, to.z, hero.x(), hero.z(), hero.heightAreaID(), hero.id).can;
  }

  const Habit habit_;
  int frame_ = 0;
};
