// make_sounds.h
// Plays every score of one folder into an MP3 file of the other, then proof-reads and measures the
// result.
#pragma once

#include <filesystem>

namespace content::sounds {

// False when a finished file is too loud, clicks or grates; what is wrong is printed.
bool MakeSounds(const std::filesystem::path& scores, const std::filesystem::path& built);

}  // namespace content::sounds
