// touch_place.h
// Touches are told in game units; a node wants to know where in its own space they are.
#pragma once

#include "core/game_manager.h"
#include "core/ground.h"
#include "platform/app/application.h"
#include "ui/sl_ui_maker.h"

namespace ui {

inline platform::draw2d::Point PlaceOn(const Node& node, const SLUIMaker& maker, double x,
                                       double y) {
  const auto at = maker.game.ground.app.surface.ToSurface({x, y});
  return node.ToLocal({at.x, at.y});
}

}  // namespace ui
