// shape.h
// Drawn figures, smooth at every size. The figures of one fill unite.
//
//   shape->BeginFill(0x3C2300, 0.6).RoundRect({0, 0, 200, 60}, 15).Circle({100, 30}, 40).EndFill();
#pragma once

#include <vector>

#include "platform/draw2d/paint/outline.h"
#include "platform/draw2d/texture/texture.h"
#include "platform/draw2d/tree/node.h"

namespace platform::draw2d {

class Shape : public Node {
 public:
  Shape();
  ~Shape() override;

  // Figures outside of a fill show nothing.
  Shape& BeginFill(std::uint32_t rgb, double alpha = 1);
  Shape& EndFill();
  Shape& Box(const Rect& rect);
  // `corner` is the size of the ellipse in the corners: twice their radius.
  Shape& RoundRect(const Rect& rect, double corner) { return RoundRect(rect, corner, corner); }
  Shape& RoundRect(const Rect& rect, double cornerWidth, double cornerHeight);
  Shape& Circle(Point center, double radius);
  Shape& Ellipse(const Rect& box) { return RoundRect(box, box.width, box.height); }
  Shape& MoveTo(Point to);
  Shape& LineTo(Point to);
  Shape& CurveTo(Point control, Point to);
  void Clear();

  MaskPicture AsMask(const Matrix& toPixels) const override;

 protected:
  Rect Measure() const override;
  void Paint(Painter& painter, const Look& look) const override;

 private:
  struct Fill {
    std::uint32_t colour;  // 0xAARRGGBB
    std::vector<Figure> figures = {};
    std::optional<Rect> box = {};  // the only figure, when it is a rectangle: it needs no picture
  };
  // A fill as a picture, in white.
  struct Picture {
    Ref<Texture> texture;
    Rect area;
    double scaleX = 0, scaleY = 0;  // pixels of a unit
  };

  void Add(Figure figure);
  void Changed();
  bool Fits(const Picture& picture, const Matrix& matrix, bool moving) const;
  static Picture PictureOf(std::span<const Figure> figures, const Matrix& matrix);

  std::vector<Fill> fills_;
  bool filling_ = false;
  mutable std::vector<Picture> pictures_;  // of the fills
  mutable Picture mask_;
};

}  // namespace platform::draw2d
