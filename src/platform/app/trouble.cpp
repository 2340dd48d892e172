#include "platform/app/trouble.h"

#include <SDL.h>

namespace platform::app {

void ShowTrouble(const std::string& title, const std::string& text) {
  SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), text.c_str(), nullptr);
}

}  // namespace platform::app
