// scripted_player.h
// What players made for tests share: they look for opponents and hold keys.
#pragma once

#include <map>
#include <optional>
#include <utility>

#include "platform/app/driver.h"
#include "world/objects/scene_object.h"
#include "world/world.h"

class ScriptedPlayer {
 public:
  ScriptedPlayer(platform::app::Driver& driver, world::World& world)
      : driver_(driver), world_(world) {}

  void Rest() {
    for (const auto& [key, down] : held_) Hold(key, false);
  }

 protected:
  void Hold(int key, bool down) {
    if (std::exchange(held_[key], down) == down) return;
    platform::app::KeyEvent event(key, down);
    driver_.app.keys.Send(event);
  }
  // Those who still stand; coins can wait.
  template <class Visit>
  void EachOpponent(Visit visit) const {
    world_.scene.Each([&](world::DisplayObject& object) {
      const world::SceneObject* other = object.AsSceneObject();
      if (other && other->groupID() == "monster" && other->life() > 0) visit(*other);
      return true;
    });
  }
  // `far` gives an opponent's distance, or nothing when he doesn't count.
  template <class Far>
  const world::SceneObject* Nearest(Far far) const {
    const world::SceneObject* nearest = nullptr;
    std::optional<double> least;
    EachOpponent([&](const world::SceneObject& other) {
      const std::optional<double> distance = far(other);
      if (!distance || (least && *distance >= *least)) return;
      least = distance;
      nearest = &other;
    });
    return nearest;
  }

  platform::app::Driver& driver_;
  world::World& world_;

 private:
  std::map<int, bool> held_;
};
