/*
 * Passes key events on to registered calls, chosen by direction and by typed character. The
 * constructor listens once for all of them, and OnKey goes through the entries in the order in
 * which they were added.
 */
#include "ui/touches/sl_keyboard_event.h"

#include <algorithm>

#include "base/events/guarded.h"

namespace ui {

SLKeyboardEvent::SLKeyboardEvent(platform::app::Keys& keys) {
  scope_.Own(keys.Listen({this, &SLKeyboardEvent::OnKey}));
}

void SLKeyboardEvent::AddKeyboardEvent(bool down, const Call& call, std::vector<int> characters) {
  entries_.push_back({down, call, std::move(characters)});
}

void SLKeyboardEvent::RemoveKeyboardEvent(bool down, const Call& call) {
  const auto found = std::ranges::find_if(
      entries_, [&](const Entry& entry) { return entry.down == down && entry.call == call; });
  if (found != entries_.end()) entries_.erase(found);
}

void SLKeyboardEvent::AddAllKeyboardEvent(const Call& call, const std::vector<int>& characters) {
  AddKeyboardEvent(true, call, characters);
  AddKeyboardEvent(false, call, characters);
}

void SLKeyboardEvent::RemoveAllKeyEvent(const Call& call) {
  RemoveKeyboardEvent(true, call);
  RemoveKeyboardEvent(false, call);
}

void SLKeyboardEvent::OnKey(platform::app::KeyEvent& event) {
  // A call that an earlier one removes still hears this event; one that is added waits for the
  // next.
  const auto entries = entries_;  // a call may change them
  for (const auto& [down, call, characters] : entries) {
    // With 65 and 66 listed, a character of 67 is passed over.
    const bool wanted =
        characters.empty() || std::ranges::find(characters, event.character) != characters.end();
    if (down == event.down && wanted) base::Guarded("key", [&] { call(event); });
  }
}

}  // namespace ui
