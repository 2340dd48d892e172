#include "platform/app/input/keys.h"

#include "platform/app/input/text_entry.h"
#include "platform/app/lifecycle.h"

namespace platform::app {

base::Handle<> Keys::Listen(base::Callback<KeyEvent&> listener, int priority) {
  const auto call = [listener](base::Event& event) { listener(static_cast<KeyEvent&>(event)); };
  return listeners_.Listen("key", call, priority);
}

void Keys::Send(KeyEvent& event) {
  if (event.down) {
    if (entry_.Key(event)) return;
    held_.insert(event.code);
  } else if (held_.erase(event.code) == 0) {
    entry_.Key(event);
    return;
  }
  if (event.code != key::kEscape) {
    listeners_.Dispatch(event);
  } else if (event.down && !event.repeat) {
    lifecycle_.Back();
  }
}

}  // namespace platform::app
