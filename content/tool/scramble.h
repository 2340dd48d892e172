// scramble.h
// Model files that other programs don't open; the game does.
#pragma once

#include <cstdint>
#include <filesystem>
#include <span>
#include <vector>

namespace content {

// `digits`: 0 to 99, how the bytes are mixed. Throws when the game could not restore the file.
std::vector<std::uint8_t> Scramble(std::span<const std::uint8_t> model, int digits);

// In place; one that is scrambled stays as it is.
void ScrambleFile(const std::filesystem::path& path);

}  // namespace content
