// driver.h
// Drives an application from a test: without a window, by a clock that stands still until it is
// told otherwise. Nothing sleeps.
//
//   Driver driver;
//   ... put stages into driver.app ...
//   driver.Tap({100, 50});
//   driver.Advance(1000);
//   EXPECT_EQ(driver.Find("title").front().text, "Ready");
#pragma once

#include "platform/app/application.h"

namespace platform::app {

class Driver {
 public:
  explicit Driver(Size size = {1136, 640});

  base::ManualClock clock;
  base::Time time{clock};
  Application app;

  // To the end of the next frame, `frames` times.
  void Step(int frames = 1) { clock.Step(frames); }
  // Timers and frames, in the order in which they fall due.
  void Advance(double ms) { clock.Advance(ms); }

  // Input is heard at once, not at the next frame.
  void Press(SurfacePoint at, int id = 0) { app.pointers.Press(id, at); }
  void Move(SurfacePoint at, int id = 0) { app.pointers.Move(id, at); }
  void Release(SurfacePoint at, int id = 0) { app.pointers.Release(id, at); }
  void Tap(SurfacePoint at);
  // Down and up, with its character.
  void Key(int code, bool ctrl = false, bool shift = false);
  void Type(const std::string& text) { app.textEntry.Commit(text); }
  // As an input method: a preview, then `Type` commits.
  void Compose(const std::string& text);

  // The window has another size.
  void Resize(Size window) { app.surface.Resize(window); }

  // The newest state of all stages.
  Pixels Picture() { return app.TakePicture(); }
  // Nodes of this name or text on all stages, from back to front.
  std::vector<Found> Find(std::string_view nameOrText) const;
};

}  // namespace platform::app
