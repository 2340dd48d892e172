#include "platform/app/picture/frame_loop.h"

#include <algorithm>
#include <utility>

#include "base/events/guarded.h"
#include "platform/app/picture/graphics.h"

namespace platform::app {
namespace {

// While something comes to what is covered, and for some seconds more, that is drawn with every
// tenth picture: so models and pictures go to the graphics card before they are seen.
constexpr int kCoveredEvery = 10, kCoveredFor = 300;

}  // namespace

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

bool FrameLoop::Draw(double now) {
  const double last = time_.frames.nextDue() - base::Frames::kFrameMs;
  const bool changed = Prepare(std::clamp((now - last) / base::Frames::kFrameMs, 0.0, 1.0));
  if (!std::exchange(renew_, false) && !changed && next_ == shown_) return false;
  std::swap(next_, shown_);
  graphics_.Clear(clearColour_);
  const bool grows = ++picturesSinceGrowth_ <= kCoveredFor;
  if (grows && !covered_.empty() && ++picturesCovered_ % kCoveredEvery == 0) Paint(covered_);
  Paint(shown_.seen);
  return true;
}

void FrameLoop::DrawNewest() {
  Prepare(1);
  graphics_.Clear(clearColour_);
  Paint(next_.seen);
  Renew();
}

// True when one of those who can be seen has changed.
bool FrameLoop::Prepare(double blend) {
  bool changed = false;
  covered_.clear();
  next_.context = graphics_.context();
  next_.width = graphics_.width();
  next_.height = graphics_.height();
  next_.clearColour = clearColour_;
  next_.seen.clear();
  renderers.ForEach([&](Renderer& renderer) {
    if (!renderer.drawn) return;
    graphics_.BindTarget();
    Preview preview;
    base::Guarded("draw", [&] { preview = renderer.Prepare(blend); });
    if (preview.grows) picturesSinceGrowth_ = 0;
    if (preview.covers) {
      covered_.insert(covered_.end(), next_.seen.begin(), next_.seen.end());
      next_.seen.clear();
      changed = false;
    }
    changed = changed || preview.changed;
    next_.seen.push_back(&renderer);
  });
  return changed;
}

void FrameLoop::Paint(const std::vector<Renderer*>& some) {
  for (Renderer* renderer : some) {
    graphics_.BindTarget();
    if (!base::Guarded("draw", [&] { renderer->Draw(); })) Renew();
  }
}

}  // namespace platform::app
