/*
 * Ties the effects to the device and the library through a record of small functions, so that the
 * effects call these and not the device itself.
 */
#include "effects/surroundings.h"

#include "core/ground.h"
#include "device/device.h"
#include "device/sound/sound_manager.h"
#include "device/system/equipment.h"
#include "platform/draw2d/paint/symbol_library.h"
#include "world/world.h"

namespace effects {

// The functions refer to ground and its device without owning them, so both, and the world, must
// outlive the result and its copies.
Surroundings Of(core::Ground& ground, world::World& world) {
  device::Device& device = ground.device;
  return {.world = world,
          .random = ground.random,
          .PlaySound = [&](const std::string& source,
                           double volume) { device.sounds.PlaySound(source, 1, volume); },
          .Vibrate = [&](double ms) { device.information.vibrate(ms); },
          .screen =
              [&] {
                // Read anew at each call, so an effect that asks later sees the sizes of that
                // moment.
                const auto size = device.equipment.gameSize(), real = device.equipment.realSize();
                return Surroundings::Screen{device.layers.ctn,
                                            device.layers.stelvoContain,
                                            device.layers.baseStelvoContain,
                                            size.width,
                                            size.height,
                                            real.width,
                                            real.height};
              },
          .MakeSymbol = [&](std::string_view name) { return ground.library.Make(name); }};
}

}  // namespace effects
