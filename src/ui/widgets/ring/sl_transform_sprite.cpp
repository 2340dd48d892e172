#include "ui/widgets/ring/sl_transform_sprite.h"

#include <algorithm>

#include "ui/widgets/ring/sl_transform_calu.h"

namespace ui {

using platform::draw2d::Corners;
using platform::draw2d::CornersOf;
using platform::draw2d::Matrix;
using platform::draw2d::Rect;
using platform::draw2d::Tile;

namespace {

// Corners go in rows, quadrilaterals clockwise.
SLTransformCalu::Quadrilateral Clockwise(const Corners& rows) {
  return {rows[0], rows[1], rows[3], rows[2]};
}

}  // namespace

void SLTransformSprite::SetPosition(int vertex, double x, double y) {
  if (vertex >= 0 && vertex < 4) vertexTransform_[std::size_t(vertex)] = {x, y};
}

void SLTransformSprite::SetNoTransformDisplay(const base::Ref<Node>& child) {
  if (Bends(*child)) noTransformDisplay_.emplace_back(child);
}

bool SLTransformSprite::Bends(const Node& child) const {
  return dynamic_cast<const Tile*>(&child) &&
         std::ranges::none_of(noTransformDisplay_,
                              [&](const auto& each) { return each.get() == &child; });
}

SLTransformSprite::Rest* SLTransformSprite::RestOf(const Node& child) {
  const auto rest = std::ranges::find(
      rests_, &child, [](const Rest& each) -> const Node* { return each.child.get(); });
  return rest == rests_.end() ? nullptr : &*rest;
}

void SLTransformSprite::GetMinXY(bool includeAll) {
  minX = minY = 0;
  for (const auto& child : children()) {
    if (!includeAll && !Bends(*child)) continue;
    minX = std::min(minX, child->x());
    minY = std::min(minY, child->y());
  }
}

void SLTransformSprite::SetChildrenTransform() {
  ResetPosition();
  GetMinXY();
  const Rect whole{minX, minY, content().width, content().height};
  if (whole.empty()) return;
  const Corners from = CornersOf(whole);
  Corners to = from;
  for (std::size_t i = 0; i < to.size(); ++i) {
    if (vertexTransform_[i]) to[i] = from[0] + *vertexTransform_[i];
  }
  for (const auto& node : children()) {
    if (!Bends(*node)) continue;
    const auto child = node.as<Tile>();
    const Matrix toChild = child->MatrixTo(this).Inverse();
    Corners corners = CornersOf({child->x(), child->y(), child->width(), child->height()});
    for (Point& corner : corners) {
      corner = toChild * SLTransformCalu::GetTransformPoint(Clockwise(from), Clockwise(to), corner);
    }
    if (!RestOf(*child)) rests_.push_back({child, child->corners()});
    child->SetCorners(corners);
  }
}

void SLTransformSprite::ResetPosition() {
  for (const Rest& rest : rests_) rest.child->SetCorners(rest.corners);
}

void SLTransformSprite::ResetChildOriVect(const base::Ref<Node>& child) {
  if (Rest* rest = RestOf(*child)) rest->corners = rest->child->corners();
}

void SLTransformSprite::removeChild(const base::Ref<Node>& child) {
  if (!child || child->parent() != this) return;
  Remove(child);
  if (const Rest* rest = RestOf(*child)) {
    rest->child->SetCorners(rest->corners);
    rests_.erase(rests_.begin() + (rest - rests_.data()));
  }
}

void SLTransformSprite::Dispose() {
  Container::Dispose();
  vertexTransform_ = {};
  rests_.clear();
  noTransformDisplay_.clear();
}

}  // namespace ui
