// hub_button.h
// Where a button of the hub stands, by its key in `hub::SfConfig`, as the tutorial points at it.
//
//   driver.Tap(*HubButton(game, hub::SfConfig::BAG_BTN));
//   driver.Tap(*HubButton(game, kFrontCard));
#pragma once

#include <optional>

#include "core/game_manager.h"
#include "core/ground.h"
#include "hub/safe_house.h"
#include "hub/sf_config.h"
#include "platform/app/application.h"

// The card of the ring that stands in front; it is turned by a swipe.
inline constexpr std::string_view kFrontCard = "cardNowShow";

inline std::optional<platform::app::SurfacePoint> HubButton(core::GameManager& game,
                                                            std::string_view key) {
  const auto hub = hub::SafeHouse::Of(game);
  const auto area = hub ? hub->PlaceOf(key) : std::nullopt;
  if (!area) return {};
  const auto scale = game.ground.app.surface.gameScale();
  return {{(area->x + area->width / 2) * scale.width, (area->y + area->height / 2) * scale.height}};
}
