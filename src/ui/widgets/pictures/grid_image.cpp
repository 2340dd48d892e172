#include "ui/widgets/pictures/grid_image.h"

#include <algorithm>

namespace ui {

using platform::draw2d::Piece;
using platform::draw2d::Rect;

namespace {

// The three parts of one axis: where each begins, and where the last one ends.
struct Cuts {
  // Of a picture of the length `natural`, shown at the length `shown`.
  Cuts(double natural, double from, double middle, double shown)
      : source{0, from, from + middle, natural} {
    const double borders = natural - middle;
    const double length = shown < borders ? natural : shown;
    const double scale = shown < borders ? shown / natural : 1;
    area = {0, from * scale, (length - (natural - from - middle)) * scale, length * scale};
  }
  std::array<double, 4> source, area;
};

Rect Cell(const std::array<double, 4>& x, const std::array<double, 4>& y, int column, int row) {
  return {x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]};
}

}  // namespace

GridImage::GridImage(base::Ref<platform::draw2d::Texture> texture, const Rect& grid)
    : Image(std::move(texture)), grid_(grid) {}

void GridImage::Resize(double width, double height) {
  SetBox(std::max(width, 0.0), std::max(height, 0.0));
}

void GridImage::Paint(platform::draw2d::Painter& painter,
                      const platform::draw2d::Look& look) const {
  if (!texture() || box().empty()) return;
  const Cuts x(texture()->width(), grid_.x, grid_.width, box().width);
  const Cuts y(texture()->height(), grid_.y, grid_.height, box().height);
  // Pixels of a picture that was painted larger than it is shown.
  const Rect pixels = texture()->pixels();
  const double scaleX = pixels.width / texture()->width();
  const double scaleY = pixels.height / texture()->height();

  std::array<Piece, 9> pieces;
  for (int i = 0; i < 9; ++i) {
    const Rect source = Cell(x.source, y.source, i % 3, i / 3);
    pieces[i] = {
        Cell(x.area, y.area, i % 3, i / 3),
        {source.x * scaleX, source.y * scaleY, source.width * scaleX, source.height * scaleY}};
  }
  painter.Draw(look, *texture(), pieces);
}

}  // namespace ui
