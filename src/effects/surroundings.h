// surroundings.h
// What the effects need besides the world. What is empty is left out: without sound, blows are only
// seen.
#pragma once

#include <functional>
#include <string>

#include "base/numbers/random.h"
#include "platform/draw2d/tree/container.h"

namespace core {
struct Ground;
}
namespace world {
class World;
}

namespace effects {

struct Surroundings {
  world::World& world;
  const base::Random& random;  // a branch of it: what is only seen and heard never changes a fight
  std::function<void(const std::string& source, double volume)> PlaySound = {};
  std::function<void(double ms)> Vibrate = {};

  // Of the picture, once its layers are there.
  struct Screen {
    base::Ref<platform::draw2d::Container> front;   // above everything, in game units
    base::Ref<platform::draw2d::Container> screens;  // of the HUD and all dialogs, in game units
    base::Ref<platform::draw2d::Container> behind;  // the 3D scene, in surface units
    double width = 0, height = 0;                   // game units
    double realWidth = 0, realHeight = 0;           // surface units
  };
  std::function<Screen()> screen = {};
  // A symbol of the library.
  std::function<base::Ref<platform::draw2d::Node>(std::string_view)> MakeSymbol = {};
};

// Those of the game.
Surroundings Of(core::Ground& ground, world::World& world);

}  // namespace effects
