// frame_loop.h
// The window's front on the frames of `base`. One frame does, in this order:
//
//   1  input     device events since the last frame, in order of arrival
//   2  timers    that are due; they are served between frames too
//   3  frame     listeners of `time.frames.EveryFrame`: whatever counts frames
//   4  world     `time.frames.world`: the fight world's clock
//   5  stages    listeners of `BeforeStages`, then each renderer from back to front
//   6  end       released objects are destroyed
//
// A stall makes up at most 3 frames and drops the rest: it delays animations, they never jump.
#pragma once

#include <cstdint>
#include <functional>

#include "base/events/event.h"
#include "base/life/holds.h"
#include "base/time/time.h"
#include "platform/app/picture/render_list.h"

namespace platform::app {

class Graphics;

class FrameLoop {
 public:
  FrameLoop(base::Time& time, Graphics& graphics);
  ~FrameLoop();

  int rate() const { return base::Frames::kRate; }

  // At the start of step 5, in order of registration: the application's own animation clock, the
  // frame event of the device room.
  base::Handle<> BeforeStages(base::Callback<> call);

  RenderList renderers;

  // 0xRRGGBB behind everything, black at the start.
  void SetClearColour(std::uint32_t rgb) { clearColour_ = rgb; }

  // What is looked at without a touch has as many pictures as what is touched: a fight, a film, and
  // whatever else holds this while it plays.
  base::Holds watched;
  bool isWatched() const { return time_.frames.world || watched.on(); }

  // Step 1, filled by the application.
  std::function<void()> input;

  // Draws a picture into the target of the graphics context, for the moment `now` of the clock.
  // False when the last one shows the same: then nothing was drawn.
  bool Draw(double now);
  // The newest state, not blended: for pictures that are kept.
  void DrawNewest();
  // What the last picture was drawn into may have lost it: the next one is drawn in any case.
  void Renew() { renew_ = true; }

 private:
  // What a picture depends on beside the state of its renderers.
  struct Outline {
    int context = 0, width = 0, height = 0;
    std::uint32_t clearColour = 0;
    std::vector<Renderer*> seen;  // from the back to the front
    bool operator==(const Outline&) const = default;
  };

  void BeginFrame();
  void AdvanceStages();
  bool Prepare(double blend);
  void Paint(const std::vector<Renderer*>& some);

  base::Time& time_;
  Graphics& graphics_;
  base::Dispatcher beforeStages_;
  std::uint32_t clearColour_ = 0;
  Outline next_, shown_;
  bool renew_ = false;
  std::vector<Renderer*> covered_;  // cannot be seen in the next picture
  int picturesCovered_ = 0;
  int picturesSinceGrowth_ = 0;
};

}  // namespace platform::app
