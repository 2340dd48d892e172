// master.h
// The last steps for every finished sound: the right loudness and no peak above the ceiling.
#pragma once

#include "content/tool/sounds/play/signal.h"

namespace content::sounds {

constexpr float kCeiling = -2.5f;  // dB; leaves room for what MP3 adds to peaks

// Loudness in LUFS over the whole sound (ITU-R BS.1770: weighted like the ear, pauses left out).
// For a short sound it is that of its loudest `window` seconds.
float Loudness(const Stereo& sound, double window = 0.4);

// Brings the sound to `loudness` and holds its peaks under the ceiling.
void Master(Stereo& sound, float loudness, bool loops);

}  // namespace content::sounds
