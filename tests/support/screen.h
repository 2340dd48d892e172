// screen.h
// Measures the screen and builds the layers, as the program's start does.
//
//   OpenScreen(ground, driver);
#pragma once

#include "core/ground.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "platform/app/driver.h"

inline void OpenScreen(core::Ground& ground, platform::app::Driver& driver) {
  device::Device& device = ground.device;
  device.equipment.Init([] {}, {1136, 640}, {1136, 640});
  driver.Advance(1100);
  device.layers.Init([] {}, device.equipment.gameScale());
  driver.Step();
}
