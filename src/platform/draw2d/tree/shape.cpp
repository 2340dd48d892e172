/*
 * Collects figures in fills of one colour and draws them from pictures kept between frames. The
 * figure calls add to the fill opened last and do nothing while none is open; through Changed they
 * drop the kept pictures and report the new size. Paint and AsMask rasterise again with PictureOf
 * only when Fits refuses the picture at hand for the present scale. A fill with a box skips all
 * this and goes to the painter as a rectangle.
 */
#include "platform/draw2d/tree/shape.h"

#include <algorithm>
#include <cmath>

#include "base/numbers/rounding.h"

namespace platform::draw2d {
namespace {

constexpr double kMostPixels = 2000;  // across or down; what is bigger is stretched
constexpr double kStretch = 1.5;      // of a picture, while the shape grows or shrinks

}  // namespace

Shape::Shape() = default;
Shape::~Shape() = default;

// ---- Figures

Shape& Shape::BeginFill(std::uint32_t rgb, double alpha) {
  const double share = std::clamp(alpha, 0.0, 1.0);
  // Alpha goes into the top byte: 0xFF0000 with 0.2 gives 51, so 0x33FF0000.
  fills_.push_back({(rgb & 0xFFFFFF) | std::uint32_t(base::RoundInt(share * 255)) << 24});
  filling_ = true;
  return *this;
}

Shape& Shape::EndFill() {
  filling_ = false;
  return *this;
}

void Shape::Add(Figure figure) {
  if (!filling_) return;
  fills_.back().figures.push_back(std::move(figure));
  fills_.back().box.reset();
  Changed();
}

Shape& Shape::Box(const Rect& rect) {
  Add(Figure::Box(rect));
  // Set after Add, which has just cleared it; a second figure clears it again, and the fill is
  // then drawn as a picture.
  if (filling_ && fills_.back().figures.size() == 1) fills_.back().box = rect;
  return *this;
}

Shape& Shape::RoundRect(const Rect& rect, double cornerWidth, double cornerHeight) {
  Add(Figure::RoundBox(rect, cornerWidth, cornerHeight));
  return *this;
}

Shape& Shape::Circle(Point center, double radius) {
  return Ellipse({center.x - radius, center.y - radius, 2 * radius, 2 * radius});
}

Shape& Shape::MoveTo(Point to) {
  Add(Figure(to));
  return *this;
}

Shape& Shape::LineTo(Point to) {
  if (!filling_) return *this;
  if (fills_.back().figures.empty()) Add(Figure({0, 0}));
  fills_.back().figures.back().LineTo(to);
  Changed();
  return *this;
}

Shape& Shape::CurveTo(Point control, Point to) {
  if (!filling_) return *this;
  if (fills_.back().figures.empty()) Add(Figure({0, 0}));
  fills_.back().figures.back().CurveTo(control, to);
  Changed();
  return *this;
}

void Shape::Clear() {
  fills_.clear();
  filling_ = false;
  Changed();
}

void Shape::Changed() {
  pictures_.clear();
  mask_ = {};
  Resized();
}

Rect Shape::Measure() const {
  Rect all;
  for (const Fill& fill : fills_) {
    for (const Figure& figure : fill.figures) {
      if (!figure.empty()) all = all.Union(figure.extent());
    }
  }
  return all;
}

// ---- Pictures

bool Shape::Fits(const Picture& picture, const Matrix& matrix, bool moving) const {
  if (!picture.texture) return false;
  const double x = matrix.scaleX() / picture.scaleX, y = matrix.scaleY() / picture.scaleY;
  if (std::abs(x - 1) < 1e-6 && std::abs(y - 1) < 1e-6) return true;
  // While moving, a near picture is stretched instead of made anew for each frame: one made at
  // scale 1 serves between about 0.67 and 1.5, but at 1.6 a new one is due.
  return moving && std::max(x, y) < kStretch && std::min(x, y) > 1 / kStretch;
}

Shape::Picture Shape::PictureOf(std::span<const Figure> figures, const Matrix& matrix) {
  Rect extent;
  for (const Figure& figure : figures) {
    if (!figure.empty()) extent = extent.Union(figure.extent());
  }
  // Keeps the scale that was asked for, not the reduced x and y below, so that Fits accepts a
  // shape held at kMostPixels and Paint does not rebuild it each time.
  Picture picture{.scaleX = matrix.scaleX(), .scaleY = matrix.scaleY()};
  const double x = std::min(picture.scaleX, kMostPixels / extent.width);
  const double y = std::min(picture.scaleY, kMostPixels / extent.height);
  if (extent.empty() || !(x > 0 && y > 0)) return picture;
  // Whole pixels, with an empty one around.
  const int left = base::FloorInt(extent.x * x) - 1, top = base::FloorInt(extent.y * y) - 1;
  // A shape from 0 to 10 at scale 2 gets left -1 and width 22: its 20 pixels and an empty one on
  // each side.
  const int width = base::CeilInt(extent.right() * x) + 1 - left;
  const int height = base::CeilInt(extent.bottom() * y) + 1 - top;
  CoverageMap map(width, height);
  for (const Figure& figure : figures) {
    map.Add(figure.Lines({x, 0, 0, y, double(-left), double(-top)}));
  }
  const std::vector<std::uint8_t> covered = map.Result();
  std::vector<std::uint8_t> rgba(4 * covered.size(), 255);
  for (std::size_t i = 0; i < covered.size(); ++i) rgba[4 * i + 3] = covered[i];
  picture.texture = Texture::Make(MakeRef<Bitmap>(width, height, std::move(rgba)));
  picture.area = {left / x, top / y, width / x, height / y};
  return picture;
}

void Shape::Paint(Painter& painter, const Look& look) const {
  // Pictures stand at the index of their fill. A fill added since gets a blank one without
  // texture, which Fits refuses.
  pictures_.resize(fills_.size());
  for (std::size_t i = 0; i < fills_.size(); ++i) {
    const Fill& fill = fills_[i];
    if (fill.box) {
      painter.Fill(look, *fill.box, fill.colour);
      continue;
    }
    Picture& picture = pictures_[i];
    if (!Fits(picture, look.matrix, look.moving)) picture = PictureOf(fill.figures, look.matrix);
    if (picture.texture) painter.Draw(look, *picture.texture, picture.area, fill.colour);
  }
}

Node::MaskPicture Shape::AsMask(const Matrix& toPixels) const {
  // Judged as if moving, so a mask may be stretched a little. All fills go into one picture, as
  // their colours do not count here.
  if (!Fits(mask_, toPixels, true)) {
    std::vector<Figure> all;
    for (const Fill& fill : fills_) {
      all.insert(all.end(), fill.figures.begin(), fill.figures.end());
    }
    mask_ = PictureOf(all, toPixels);
  }
  if (!mask_.texture) return {};
  return {mask_.texture->store(), mask_.texture->pixels(), mask_.area};
}

}  // namespace platform::draw2d
