/*
 * Keeps a rectangle until a corner is moved, and from then on four free corners with their former
 * places. box_ follows as the extent around them, so measuring and masking need not know which of
 * the two holds. MovedCorners blends from the former places to the present ones.
 */
#include "platform/draw2d/tree/tile.h"

namespace platform::draw2d {

Tile::~Tile() = default;

Corners Tile::corners() const { return moved_ ? moved_->now : CornersOf(box_); }

void Tile::SetCorner(int index, Point place) {
  if (index < 0 || index > 3) return;
  Corners corners = this->corners();
  corners[std::size_t(index)] = place;
  SetCorners(corners);
}

void Tile::SetCorners(const Corners& corners) {
  if (!moved_) moved_ = std::make_unique<Moved>(Moved{CornersOf(box_), {}});
  // Only the first change in a frame stores the former corners, so setting several corners one by
  // one still blends from where the last frame left them.
  if (moved_->changed != frame()) moved_->former = moved_->now;
  moved_->changed = frame();
  moved_->now = corners;
  box_ = ExtentOf(corners);
  Resized();
}

void Tile::SetBox(double width, double height) {
  moved_.reset();
  box_ = {0, 0, width, height};
  Resized();
}

std::optional<Corners> Tile::MovedCorners(const Look& look) const {
  if (!moved_) return {};
  if (!Blends(look, moved_->changed)) return moved_->now;
  Corners shown;
  for (std::size_t i = 0; i < 4; ++i) {
    // From 10 to 20 with between at 0.25 shows 12.5.
    shown[i] = moved_->former[i] + (moved_->now[i] - moved_->former[i]) * look.between;
  }
  return shown;
}

Node::MaskPicture Tile::AsMask(const Matrix& /*toPixels*/) const { return {nullptr, {}, box_}; }

}  // namespace platform::draw2d
