// touch_ground.h
// Where stick and buttons may take a finger: wherever no dialog lies over the fight.
#pragma once

#include "device/screen/device_manager.h"
#include "platform/app/application.h"

namespace control {

using platform::draw2d::Container;
using platform::draw2d::Point;

struct TouchGround {
  platform::app::Application& app;
  device::DeviceManager& layers;
  base::Ref<Container> hud;  // of the stage

  // Nothing lies there but the fight's own controls and its HUD.
  bool IsFree(Point onSurface) const {
    const auto node = layers.stelvo ? layers.stelvo->NodeAt(onSurface) : nullptr;
    return !node || node == layers.stelvo->root || layers.stelvoLayer0->Contains(node.get()) ||
           (hud && hud->Contains(node.get()));
  }
};

}  // namespace control
