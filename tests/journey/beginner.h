// beginner.h
// Plays a fight as somebody does who has just found the keys: runs towards the nearest enemy and
// strikes. One who has learnt a little steps out of ground that is marked for a blow.
//
//   Beginner beginner(driver, fights.world);
//   while (…) { beginner.Act(); driver.Step(); }
#pragma once

#include <cmath>
#include <numbers>
#include <optional>

#include "tests/journey/held_keys.h"
#include "world/world.h"

class Beginner {
 public:
  enum class Habit { Stands, Strikes, StepsAside };

  Beginner(platform::app::Driver& driver, world::World& world, Habit habit = Habit::Strikes)
      : keys_(driver), world_(world), habit_(habit) {}

  void Act() {
    const auto hero = world_.master.Lock();
    if (!hero || habit_ == Habit::Stands) return Rest();
    if (const auto way = habit_ == Habit::StepsAside ? WayOut(*hero) : std::nullopt) {
      keys_.Hold('I', false);
      return Run(way->x, way->z, 5, 5);
    }
    const world::SceneObject* enemy = Opponent(*hero);
    const double x = enemy ? enemy->x() - hero->x() : 500, z = enemy ? enemy->z() - hero->z() : 0;
    Run(x, z, 90, 35);
    const bool strikes = enemy && std::abs(x) < 170 && std::abs(z) < 60;
    keys_.Hold('I', strikes && ++frame_ % 8 < 3);
  }
  void Rest() { keys_.LetGo(); }

 private:
  // So far from where he wants to be he stops.
  void Run(double x, double z, double nearX, double nearZ) {
    keys_.Hold('D', x > nearX);
    keys_.Hold('A', x < -nearX);
    keys_.Hold('W', z > nearZ);
    keys_.Hold('S', z < -nearZ);
  }
  template <class Visit>
  void EachOpponent(Visit visit) const {
    world_.scene.Each([&](world::DisplayObject& object) {
      const world::SceneObject* other = object.AsSceneObject();
      if (other && other->groupID() == "monster" && other->life() > 0) visit(*other);
      return true;
    });
  }
  // The nearest who fights back; coins can wait.
  const world::SceneObject* Opponent(const world::SceneObject& hero) const {
    const world::SceneObject* nearest = nullptr;
    const auto far = [&](const world::SceneObject& other) {
      return std::hypot(other.x() - hero.x(), other.z() - hero.z());
    };
    EachOpponent([&](const world::SceneObject& other) {
      if (!nearest || far(other) < far(*nearest)) nearest = &other;
    });
    return nearest;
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

  HeldKeys keys_;
  world::World& world_;
  const Habit habit_;
  int frame_ = 0;
};
