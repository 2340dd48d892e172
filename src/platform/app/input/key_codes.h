// key_codes.h
// The system's keys as the numbers and characters of `keys.h`.
#pragma once

struct SDL_Keysym;

namespace platform::app {

int CodeOf(const SDL_Keysym& key);
int CharacterOf(const SDL_Keysym& key);

}  // namespace platform::app
