// application.h
// One window and everything that comes through it. Upper rooms take the parts they need, or the
// whole; all callbacks come on the main thread.
//
//   base::SystemClock clock;
//   base::Time time(clock);
//   Application app(time, {.title = "Safehouse"});
//   ...
//   app.Run();
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/time/time.h"
#include "platform/app/device.h"
#include "platform/app/input/game_pads.h"
#include "platform/app/input/keys.h"
#include "platform/app/input/pointer.h"
#include "platform/app/input/text_entry.h"
#include "platform/app/lifecycle.h"
#include "platform/app/picture/frame_loop.h"
#include "platform/app/picture/graphics.h"
#include "platform/app/picture/surface.h"

namespace platform::app {

struct Options {
  std::string title = {};
  Size size{1136, 640};
  Size smallest{1, 1};  // nobody makes the window smaller
  bool fullScreen = false;
  bool window = true;  // without: for tests and pictures
  std::vector<std::string> arguments = {};
};

class Window;

class Application {
 public:
  explicit Application(base::Time& time, Options options = {});
  ~Application();

  base::Time& time;
  Surface surface;
  Graphics graphics;
  FrameLoop loop;
  Lifecycle lifecycle;
  TextEntry textEntry;
  Keys keys;
  Device device;
  Pointers pointers;
  GamePads pads;

  // Runs frames, timers and answers, and draws, until the application exits.
  void Run();
  // The newest state of all stages. Makes a graphics context when there is none.
  Pixels TakePicture();
  // The graphics context is lost and another one comes, as it happens on phones.
  void RenewGraphics();

 private:
  Options options_;
  std::unique_ptr<Window> window_;
};

}  // namespace platform::app
