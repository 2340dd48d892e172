// keys.h
// Keys as numbers that data and callers compare: letters 65-90, digits 48-57, and those below.
#pragma once

#include <set>
#include <string_view>

#include "base/events/event.h"

namespace platform::app {

namespace key {
inline constexpr int kBackspace = 8, kTab = 9, kEnter = 13, kShift = 16, kCtrl = 17, kAlt = 18,
                     kEscape = 27, kSpace = 32, kPageUp = 33, kPageDown = 34, kEnd = 35, kHome = 36,
                     kLeft = 37, kUp = 38, kRight = 39, kDown = 40, kInsert = 45, kDelete = 46,
                     kPad0 = 96,  // to 105
    kF1 = 112;                    // to 123

// Many keyboards have no number pad: 7 8 9, U I O and J K L stand in for its upper three rows.
inline int PadOf(int code) {
  constexpr std::string_view kStandIns = "JKLUIO789";
  const std::size_t row = code > 0 && code < 128 ? kStandIns.find(char(code)) : kStandIns.npos;
  return row == kStandIns.npos ? code : kPad0 + 1 + int(row);
}
}  // namespace key

struct KeyEvent : base::Event {
  explicit KeyEvent(int code, bool down = true) : Event("key"), down(down), code(code) {}

  bool down;
  int code;           // 0 for keys without a number
  int character = 0;  // what is typed: d = 100, D = 68, Enter = 13; also while Ctrl is held
  bool ctrl = false, shift = false, alt = false;
  bool repeat = false;
};

class Lifecycle;
class TextEntry;

// While an input field has the focus, keys go to it alone. Otherwise Escape and a device's back key
// are "Keyboard_Back" of the lifecycle and no key event. A release goes where its press went: a
// hero who runs while the player begins to type can still stop.
class Keys {
 public:
  Keys(TextEntry& entry, Lifecycle& lifecycle) : entry_(entry), lifecycle_(lifecycle) {}

  base::Handle<> Listen(base::Callback<KeyEvent&> listener, int priority = 0);

  // What the window, or a test, tells.
  void Send(KeyEvent& event);

 private:
  TextEntry& entry_;
  Lifecycle& lifecycle_;
  base::Dispatcher listeners_;
  std::set<int> held_;  // whose press the listeners have heard
};

}  // namespace platform::app
