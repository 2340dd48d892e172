// sound_file.h
// MP3 files: effects in mono, music in stereo.
#pragma once

#include <filesystem>

#include "content/tool/sounds/play/signal.h"

namespace content::sounds {

void WriteSound(const std::filesystem::path& path, const Stereo& sound, int channels);
// What a player hears, with the padding of the format already taken off.
Stereo ReadSound(const std::filesystem::path& path);

}  // namespace content::sounds
