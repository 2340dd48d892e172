// sl_keyboard_event.h
// Keys that the user interface answers to, by the characters that they type: shortcuts of those who
// build screens.
#pragma once

#include <vector>

#include "base/events/callback.h"
#include "platform/app/input/keys.h"

namespace ui {

class SLKeyboardEvent : public base::Counted {
 public:
  using Call = base::Callback<const platform::app::KeyEvent&>;

  explicit SLKeyboardEvent(platform::app::Keys& keys);

  // Pressing (`down`) or releasing. No characters: every key.
  void AddKeyboardEvent(bool down, const Call& call, std::vector<int> characters = {});
  // The first registration of this call.
  void RemoveKeyboardEvent(bool down, const Call& call);
  // Both.
  void AddAllKeyboardEvent(const Call& call, const std::vector<int>& characters = {});
  void RemoveAllKeyEvent(const Call& call);

 private:
  struct Entry {
    bool down;
    Call call;
    std::vector<int> characters;
  };
  void OnKey(platform::app::KeyEvent& event);

  std::vector<Entry> entries_;
  base::Scope scope_;
};

}  // namespace ui
