// sl_transform_sprite.h
// Pictures that are bent as a whole: its corners are led to other places, and all pictures in it
// follow, as on a card that is seen from the side.
//
//   card->SetPosition(1, 200, 20);     // the top right corner
//   card->SetPosition(3, 200, 430);
//   card->SetChildrenTransform();
#pragma once

#include <optional>
#include <vector>

#include "platform/draw2d/tree/container.h"
#include "platform/draw2d/tree/tile.h"

namespace ui {

class SLTransformSprite : public platform::draw2d::Container {
 public:
  using Node = platform::draw2d::Node;
  using Point = platform::draw2d::Point;

  // Where a corner goes, counted from the top left one of the whole. Vertices are numbered like
  // `Corners`: top left, top right, bottom left, bottom right.
  void SetPosition(int vertex, double x, double y);
  using Container::SetPosition;
  void SetChildrenTransform();
  // All pictures back in shape.
  void ResetPosition();

  // A child that keeps its shape. Whatever is neither image nor quad does so anyway.
  void SetNoTransformDisplay(const base::Ref<Node>& child);
  // Takes a child out, back in its shape.
  void removeChild(const base::Ref<Node>& child);

  // The smallest place of its children, never above 0: of those that are bent, or of all.
  double minX = 0, minY = 0;
  void GetMinXY(bool includeAll = false);

  void Dispose() override;

 protected:
  // The child has another picture: it rests as it is now.
  void ResetChildOriVect(const base::Ref<Node>& child);

 private:
  struct Rest {
    base::Ref<platform::draw2d::Tile> child;
    platform::draw2d::Corners corners;
  };
  bool Bends(const Node& child) const;
  Rest* RestOf(const Node& child);

  std::array<std::optional<Point>, 4> vertexTransform_;
  std::vector<Rest> rests_;  // of those that have been bent
  std::vector<base::Weak<Node>> noTransformDisplay_;
};

}  // namespace ui
