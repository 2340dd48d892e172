/*
 * Darkens the screen except for holes, and stops touches that start or move on the dark. Holes are
 * gathered first; `Start` paints them into a small mask, stretches it over the screen, rings the
 * round ones and begins to listen. The same mask answers for sight and for touch, so the two
 * cannot disagree on where a hole is. `Close` forgets holes and open areas too, so those of the
 * next veil must be added after it.
 */
#include "hud/tutorial/veil.h"

#include <algorithm>
#include <cmath>

#include "core/ground.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "hud/tutorial/rings.h"

namespace hud {

using platform::app::PointerEvent, platform::app::PointerPhase, platform::app::PointerStep;
using platform::draw2d::Bitmap, platform::draw2d::Point, platform::draw2d::Rect;

namespace {

constexpr double imageScale = 3;  // game units to a pixel of the mask
constexpr int kDark = 128;        // of 255: the fight stays in sight
constexpr int kBeforeOthers = 10;

}  // namespace

Veil::Veil(core::Ground& ground) : ground_(ground) { touchable = false; }

void Veil::AddHole(std::string_view kind, const Rect& target) {
  const auto scale = ground_.device.equipment.gameScale();
  // Mask pixels to a surface unit: with a scale of 1.5, a target 90 wide takes 90 / 4.5 = 20
  // pixels, and `half.x` is 10.
  const double x = 1 / (imageScale * scale.width), y = 1 / (imageScale * scale.height);
  const Point half{target.width * x / 2, target.height * y / 2};
  const Point middle{target.x * x + half.x, target.y * y + half.y};
  constexpr double kCorner = 7.5, kRoom = 1;
  // Half the longer side and one pixel more, so a circle reaches past the middle of the target's
  // sides but may cut its corners.
  const double radius = std::max(half.x, half.y) + kRoom;
  if (kind == "drawCircle") holes_.push_back({middle, {radius, radius}, radius});
  if (kind == "drawRect") holes_.push_back({middle, half, 0});
  // A corner no larger than half a side keeps small targets from turning inside out.
  if (kind == "drawRoundRect") holes_.push_back({middle, half, std::min({kCorner, half.x, half.y})});
}

// How far a point lies outside of the hole; below 0 inside.
double Veil::Hole::Outside(double x, double y) const {
  // Measures from a box shrunk by `round` and takes `round` off at the end. With half sides of 10
  // and no rounding, a point 13 and 14 from the middle gives 3 and 4, so 5 outside; the middle
  // itself gives -10. For a circle the shrunk box is a single point.
  const double right = std::abs(x - middle.x) - half.x + round;
  const double below = std::abs(y - middle.y) - half.y + round;
  const double corner = std::hypot(std::max(right, 0.0), std::max(below, 0.0));
  return corner + std::min(std::max(right, below), 0.0) - round;
}

Ref<Bitmap> Veil::DrawMask() const {
  const auto size = ground_.device.equipment.gameSize();
  const auto mask = MakeRef<Bitmap>(int(size.width / imageScale), int(size.height / imageScale));
  for (int y = 0; y < mask->height(); ++y) {
    for (int x = 0; x < mask->width(); ++x) {
      double shade = 1;
      for (const Hole& hole : holes_) {
        // Taken at the pixel's centre, with an edge that softens over one pixel. The smallest
        // shade wins, so overlapping holes merge.
        shade = std::min(shade, std::clamp(hole.Outside(x + 0.5, y + 0.5) + 0.5, 0.0, 1.0));
      }
      mask->Set(x, y, std::uint32_t(kDark * shade) << 24);
    }
  }
  return mask;
}

bool Veil::Start() {
  // Without holes there is nothing to show, and a veil that stands is not drawn again, even if
  // holes were added since.
  if (holes_.empty() || isShown()) return isShown();
  mask_ = DrawMask();
  blackImage_ = MakeRef<Image>(Texture::Make(mask_));
  const auto size = ground_.device.equipment.gameSize();
  blackImage_->name = "veil";
  blackImage_->SetWidth(size.width);
  blackImage_->SetHeight(size.height);
  Add(blackImage_);
  for (const Hole& hole : holes_) {
    // True of circles, whose rounding is half their width; a plain rectangle gets no rings. Below,
    // pixels go back to game units: 10 become 30.
    if (hole.round != hole.half.x) continue;
    const Point middle{hole.middle.x * imageScale, hole.middle.y * imageScale};
    rings_.push_back(MakeRings(middle, hole.round * imageScale));
    Add(rings_.back());
  }
  fingers_ = ground_.app.pointers.Listen(PointerStep::First, {this, &Veil::OnPointer}, kBeforeOthers);
  return true;
}

// The end of a touch always goes on: whoever holds a finger learns that it has left.
void Veil::OnPointer(PointerEvent& event) {
  if (event.phase != PointerPhase::Began && event.phase != PointerPhase::Moved) return;
  const Point finger{double(event.surface.x), double(event.surface.y)};
  // These areas are in surface units like the finger, and pass a touch even where the mask is
  // dark.
  if (std::ranges::any_of(open_, [&](const Rect& area) { return area.Contains(finger); })) return;
  const auto scale = ground_.device.equipment.gameScale();
  const int x = static_cast<int>(event.surface.x / (imageScale * scale.width));
  const int y = static_cast<int>(event.surface.y / (imageScale * scale.height));
  const bool isOn = x >= 0 && y >= 0 && x < mask_->width() && y < mask_->height();
  // Dark and softened pixels both stop the touch, as does a place off the mask.
  if (!isOn || mask_->Get(x, y) >> 24 != 0) event.Stop();
}

void Veil::Close() {
  fingers_.Cancel();
  if (blackImage_) blackImage_->Dispose();
  blackImage_ = {};
  for (const auto& rings : rings_) rings->Dispose();
  rings_.clear();
  holes_.clear();
  open_.clear();
}

}  // namespace hud
