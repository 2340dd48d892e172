// foreign.h
// A level as other writers would bring it: the hero, the scenery and the sheet of the fight's
// buttons are textures that were packed for graphics cards, an opponent is a model of another
// program with a clip in a file of its own, and the hero mirrors the six sides of a cube.
#pragma once

#include <string_view>

#include "platform/storage/files.h"

namespace showroom {

inline constexpr std::string_view kForeignLevel = "foreign";

// Made from the game's own files, into the folder of the player.
void WriteForeignLevel(platform::storage::Files& files);

}  // namespace showroom
