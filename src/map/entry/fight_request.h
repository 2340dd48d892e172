// fight_request.h
// With what the map asks for a fight; `stage/game/cmd_game.h` tells what becomes of it.
#pragma once

#include "map/entry/entry_checks.h"
#include "platform/draw2d/texture/texture.h"

namespace map {

// For the banner of a stage of the story; borrowed, and dropped with the request.
struct BannerPictures {
  base::Ref<platform::draw2d::Texture> name, type;
};

// {upload, local, closeOpen}; null when there is no hero to fight.
Value SltInstance(const MapData& data, const Choice& choice, const Entry& entry,
                  const BannerPictures& pictures);

}  // namespace map
