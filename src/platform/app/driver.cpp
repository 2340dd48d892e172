#include "platform/app/driver.h"

#include "base/text/text.h"

namespace platform::app {

Driver::Driver(Size size) : app(time, {.size = size, .window = false}) {}

void Driver::Tap(SurfacePoint at) {
  Press(at);
  Release(at);
}

void Driver::Key(int code, bool ctrl, bool shift) {
  for (const bool down : {true, false}) {
    KeyEvent event(code, down);
    event.character = code >= 'A' && code <= 'Z' && !shift ? code + 'a' - 'A' : code;
    event.ctrl = ctrl;
    event.shift = shift;
    app.keys.Send(event);
  }
}

void Driver::Compose(const std::string& text) {
  app.textEntry.Compose({text, static_cast<int>(base::Utf16Length(text)), 0});
}

std::vector<Found> Driver::Find(std::string_view nameOrText) const {
  std::vector<Found> found;
  app.loop.renderers.ForEach([&](Renderer& renderer) { renderer.Find(nameOrText, found); });
  return found;
}

}  // namespace platform::app
