#include "ui/widgets/scroll/ios_scroll_thumb.h"

#include <algorithm>
#include <cmath>

#include "base/time/frames.h"
#include "platform/draw2d/paint/draw_into.h"
#include "platform/draw2d/tree/shape.h"

namespace ui {

using platform::draw2d::Bitmap;
using platform::draw2d::Rect;
using platform::draw2d::Texture;

namespace {

constexpr double kMargin = 2;                        // to both ends of the window
constexpr double kSqueeze = 0.7;                     // shorter for each unit beyond an end
constexpr double kAlpha = 0.5;                       // while it shows
constexpr double kFadeAlpha = 0.01;                  // lost in a millisecond
constexpr double kTrackBefore = 9, kTrackMore = 20;  // than the window
constexpr double kLying = -90;                       // degrees

}  // namespace

IOSScrollThumb::IOSScrollThumb(bool across, base::Ref<GridImage> bar, double thickness, Least least)
    : across_(across), bar_(std::move(bar)), thickness_(thickness), least_(least) {
  touchable = false;
  SetAlpha(0);
  if (across_) bar_->SetDegrees(kLying);
  Add(bar_);
}

base::Ref<GridImage> IOSScrollThumb::Capsule(double thickness) {
  constexpr double kPixels = 4;  // of a unit
  const double length = 3 * thickness;
  platform::draw2d::Shape shape;
  shape.BeginFill(0).RoundRect({0, 0, thickness, length}, thickness).EndFill();
  const auto bitmap = base::MakeRef<Bitmap>(int(thickness * kPixels), int(length * kPixels));
  DrawInto(*bitmap, shape, {.matrix = platform::draw2d::Matrix::Scale(kPixels, kPixels)});
  return base::MakeRef<GridImage>(Texture::Make(bitmap, {.scale = kPixels}),
                                  Rect{thickness / 2, thickness, 0, thickness});
}

void IOSScrollThumb::SetTrack(const base::Ref<platform::draw2d::Node>& track) {
  track_ = track;
  AddAt(track, 0);
}

void IOSScrollThumb::FitTrack(double window) {
  if (!track_) return;
  if (across_) {
    track_->SetWidth(window + kTrackMore);
    track_->SetPosition(-kTrackBefore, -(thickness_ + track_->height()) / 2);
  } else {
    track_->SetHeight(window + kTrackMore);
    track_->SetPosition((thickness_ - track_->width()) / 2, -kTrackBefore);
  }
}

IOSScrollThumb::Place IOSScrollThumb::PlaceOf(const ScrollAxis& axis, Least least) {
  const double room = axis.window() - 2 * kMargin;
  const double share = axis.content() > 0 ? axis.window() / axis.content() : 1;
  const double atRest = std::max(std::min(axis.window() * share, room), least.atRest);
  const double length = std::max(atRest - std::abs(axis.overshoot()) * kSqueeze, least.ever);
  return {kMargin + (room - length) * std::clamp(axis.fraction(), 0.0, 1.0), length};
}

void IOSScrollThumb::Show(const ScrollAxis& axis) {
  if (asleep_) return;
  const Place place = PlaceOf(axis, least_);
  bar_->Resize(thickness_, place.length);
  if (across_) {
    bar_->SetX(place.at);
  } else {
    bar_->SetY(place.at);
  }
  SetAlpha(kAlpha);
}

bool IOSScrollThumb::Fade() {
  SetAlpha(alpha() - kFadeAlpha * base::Frames::kFrameMs);
  return alpha() > 0;
}

void IOSScrollThumb::sleep() {
  asleep_ = true;
  SetAlpha(0);
}

}  // namespace ui
