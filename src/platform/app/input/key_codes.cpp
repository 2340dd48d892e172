#include "platform/app/input/key_codes.h"

#include <SDL2/SDL_keyboard.h>

#include "platform/app/input/keys.h"

namespace platform::app {
namespace {

struct Row {
  SDL_Keycode key;
  int code;
};
constexpr Row kRows[] = {
    {SDLK_BACKSPACE, key::kBackspace},
    {SDLK_TAB, key::kTab},
    {SDLK_RETURN, key::kEnter},
    {SDLK_KP_ENTER, key::kEnter},
    {SDLK_LSHIFT, key::kShift},
    {SDLK_RSHIFT, key::kShift},
    {SDLK_LCTRL, key::kCtrl},
    {SDLK_RCTRL, key::kCtrl},
    {SDLK_LALT, key::kAlt},
    {SDLK_RALT, key::kAlt},
    {SDLK_ESCAPE, key::kEscape},
    {SDLK_AC_BACK, key::kEscape},  // of a phone
    {SDLK_SPACE, key::kSpace},
    {SDLK_PAGEUP, key::kPageUp},
    {SDLK_PAGEDOWN, key::kPageDown},
    {SDLK_END, key::kEnd},
    {SDLK_HOME, key::kHome},
    {SDLK_LEFT, key::kLeft},
    {SDLK_UP, key::kUp},
    {SDLK_RIGHT, key::kRight},
    {SDLK_DOWN, key::kDown},
    {SDLK_INSERT, key::kInsert},
    {SDLK_DELETE, key::kDelete},
    {SDLK_KP_0, key::kPad0},
};

}  // namespace

int CodeOf(const SDL_Keysym& pressed) {
  const SDL_Keycode sym = pressed.sym;
  if (sym >= 'a' && sym <= 'z') return sym - 'a' + 'A';
  if (sym >= '0' && sym <= '9') return sym;
  if (sym >= SDLK_KP_1 && sym <= SDLK_KP_9) return key::kPad0 + 1 + (sym - SDLK_KP_1);
  if (sym >= SDLK_F1 && sym <= SDLK_F12) return key::kF1 + (sym - SDLK_F1);
  for (const Row& row : kRows) {
    if (row.key == sym) return row.code;
  }
  // Other scripts, and layouts that need Shift for digits: the place of the key counts. Where its
  // letter has moved to another key, a sign stays a sign.
  if (pressed.scancode >= SDL_SCANCODE_A && pressed.scancode <= SDL_SCANCODE_Z) {
    const int letter = pressed.scancode - SDL_SCANCODE_A;
    const bool moved = sym < 0x80 && SDL_GetScancodeFromKey('a' + letter) != SDL_SCANCODE_UNKNOWN;
    return moved ? 0 : 'A' + letter;
  }
  if (pressed.scancode == SDL_SCANCODE_0) return '0';
  if (pressed.scancode >= SDL_SCANCODE_1 && pressed.scancode <= SDL_SCANCODE_9) {
    return '1' + (pressed.scancode - SDL_SCANCODE_1);
  }
  return 0;
}

int CharacterOf(const SDL_Keysym& pressed) {
  const SDL_Keycode sym = pressed.sym;
  if (sym >= 'a' && sym <= 'z') {
    const bool capital = bool(pressed.mod & KMOD_SHIFT) != bool(pressed.mod & KMOD_CAPS);
    return capital ? sym - 'a' + 'A' : sym;
  }
  if (sym == SDLK_KP_ENTER) return key::kEnter;
  if (sym == SDLK_KP_0) return '0';
  if (sym >= SDLK_KP_1 && sym <= SDLK_KP_9) return '1' + (sym - SDLK_KP_1);
  return sym & SDLK_SCANCODE_MASK ? 0 : sym;
}

}  // namespace platform::app
