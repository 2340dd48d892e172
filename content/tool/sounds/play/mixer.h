// mixer.h
// Plays a whole song: its notes on their instruments, the room, the echo and the last polish.
#pragma once

#include "content/tool/sounds/score/song.h"

namespace content::sounds {

Stereo Render(const Song& song, const Instruments& instruments);

}  // namespace content::sounds
