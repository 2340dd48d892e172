#include "platform/app/picture/frame_loop.h"

#include <algorithm>

#include "base/events/guarded.h"
#include "platform/app/picture/graphics.h"

namespace platform::app {

FrameLoop::FrameLoop(base::Time& time, Graphics& graphics) : time_(time), graphics_(graphics) {
  time_.frames.input = [this] {
    BeginFrame();
    if (input) input();
  };
  time_.frames.stages = [this] { AdvanceStages(); };
}

FrameLoop::~FrameLoop() {
  time_.frames.input = nullptr;
  time_.frames.stages = nullptr;
}

base::Handle<> FrameLoop::BeforeStages(base::Callback<> call) {
  return beforeStages_.Listen("stages", [call](base::Event&) { call(); });
}

void FrameLoop::BeginFrame() {
  renderers.ForEach(
      [](Renderer& renderer) { base::Guarded("begin frame", [&] { renderer.BeginFrame(); }); });
}

void FrameLoop::AdvanceStages() {
  beforeStages_.Dispatch("stages");
  renderers.ForEach([](Renderer& renderer) {
    base::Guarded("advance stage", [&] { renderer.Advance(1.0 / base::Frames::kRate); });
  });
}

void FrameLoop::Draw(double now) {
  const double last = time_.frames.nextDue() - base::Frames::kFrameMs;
  DrawBlended(std::clamp((now - last) / base::Frames::kFrameMs, 0.0, 1.0));
}

void FrameLoop::DrawBlended(double blend) {
  graphics_.Clear(clearColour_);
  renderers.ForEach([&](Renderer& renderer) {
    if (!renderer.drawn) return;
    graphics_.BindTarget();
    base::Guarded("draw", [&] { renderer.Draw(blend); });
  });
}

}  // namespace platform::app
