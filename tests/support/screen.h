// screen.h
// The real content on a test's own screen, for a player whose files lie in a folder of the test.
//
//   core::Ground ground{driver.app, NewPlayerIn(folder)};
//   OpenScreen(ground, driver);
#pragma once

#include "core/ground.h"
#include "core/ground_options.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "platform/app/driver.h"
#include "tests/support/temporary.h"

inline core::Ground::Options NewPlayerIn(const Temporary& folder) {
  return {.places = {.application = platform::storage::Files::UsualPlaces().application,
                     .storage = folder.path("player")},
          .sound = platform::media::Mixer::Output::Clock};
}

// Measures the screen and builds the layers, as the program's start does.
inline void OpenScreen(core::Ground& ground, platform::app::Driver& driver) {
  device::Device& device = ground.device;
  device.equipment.Init([] {}, {1136, 640}, {1136, 640});
  driver.Advance(1100);
  device.layers.Init([] {}, device.equipment.gameScale());
  driver.Step();
}
