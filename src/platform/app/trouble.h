// trouble.h
// The last word of a program that can't go on.
#pragma once

#include <string>

namespace platform::app {

// In a window of the system, until the player has closed it; it needs none of ours. Where there is
// no display, nothing happens.
void ShowTrouble(const std::string& title, const std::string& text);

}  // namespace platform::app
