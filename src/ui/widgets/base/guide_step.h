// guide_step.h
// A step of the tutorial that points into a screen: {list: {key: {…}}}.
#pragma once

#include <functional>
#include <optional>

#include "core/game_manager.h"
#include "platform/draw2d/geometry.h"

namespace ui {

// Tells it where everything stands, in game units, and who hears what the player did there. What is
// not there yet has no area: the step waits for another call.
void PointAt(core::GameManager& game, base::Value step,
             const std::function<std::optional<platform::draw2d::Rect>(const std::string&)>& areaOf,
             const base::Callback<const std::string&>& clicked);

}  // namespace ui
