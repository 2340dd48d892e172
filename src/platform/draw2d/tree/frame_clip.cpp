/*
 * Turns elapsed seconds into whole frames and shows the texture of the frame reached. The clock of
 * the stage calls Advance, which collects time in `passed_` and moves on through GoTo.
 */
#include "platform/draw2d/tree/frame_clip.h"

#include <algorithm>

#include "base/properties/properties_builder.h"
#include "platform/draw2d/tree/stage.h"

namespace platform::draw2d {
namespace {

constexpr double kTolerance = 1e-9;  // sums of frame times are never exact

}  // namespace

// The base is initialised before the members, so the first frame is read before the vector is
// moved away.
FrameClip::FrameClip(std::vector<Ref<Texture>> frames, double fps)
    : Image(frames.empty() ? nullptr : frames.front()), frames_(std::move(frames)), fps_(fps) {}

void FrameClip::Play() {
  if (frame_ == frameCount() && !loop) GoTo(1);
  playing_ = true;
}

void FrameClip::Stop() {
  playing_ = false;
  GoTo(1);
}

void FrameClip::GoTo(int frame) {
  if (frames_.empty()) return;
  frame_ = std::clamp(frame, 1, frameCount());
  // Each jump starts the frame afresh; Advance puts its remainder back afterwards.
  passed_ = 0;
  ShowNext(frames_[std::size_t(frame_ - 1)]);
}

void FrameClip::Advance(double seconds) {
  if (!playing_ || fps_ <= 0 || frames_.empty()) return;
  passed_ += seconds;
  // At 12 frames a second, 0.2 seconds make 2 steps and leave about 0.033. Without the tolerance,
  // a sum just below a whole step would lose it.
  const int steps = static_cast<int>(passed_ * fps_ + kTolerance);
  if (steps == 0) return;
  const double rest = passed_ - steps / fps_;
  if (loop) {
    GoTo((frame_ - 1 + steps) % frameCount() + 1);
    passed_ = rest;
  } else if (frame_ + steps <= frameCount()) {
    GoTo(frame_ + steps);
    passed_ = rest;
  } else {
    GoTo(frameCount());
    // Stopped before the event, so that a listener may call Play again.
    playing_ = false;
    Dispatch(event::kEnd);
  }
}

void FrameClip::OnAdded() {
  clock_ = &stage()->clock;
  clock_->Add(Ref<FrameClip>(this));
}

void FrameClip::OnRemoved() {
  // By now stage() may be none or another one, hence the remembered clock.
  if (clock_) clock_->Remove(this);
  clock_ = nullptr;
}

const base::PropertyTable& FrameClip::Properties() {
  static const base::PropertyTable table =
      base::PropertyTable::Of<FrameClip>("frame clip", &Image::Properties())
          .Bool<&FrameClip::loop>("loop")
          .Number<&FrameClip::fps, &FrameClip::SetFps>("fps");
  return table;
}

const base::PropertyTable& FrameClip::properties() const { return Properties(); }

}  // namespace platform::draw2d
