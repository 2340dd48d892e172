/*
 * Paints textured or plain outlines into a bitmap on the CPU. The constructor copies an area of
 * the target into a canvas of floating colours multiplied by alpha, and the destructor writes it
 * back, so the bitmap shows nothing new until the painter goes. `Fill` paints on the innermost
 * canvas: `Cover` says how much of a pixel is taken, `Source` reads the texture and `Finish`
 * blends. `BeginLayer` puts an empty canvas on top and `EndLayer` blends it into the one below, so
 * the two must come in pairs.
 */
#include "platform/draw2d/paint/bitmap_painter.h"

#include <algorithm>
#include <cmath>

#include "platform/draw2d/paint/slope.h"
#include "platform/draw2d/texture/texture_store.h"

namespace platform::draw2d {
namespace {

constexpr Colour4 kClear = {0, 0, 0, 0};

Colour4 All(float value) { return Colour4{value, value, value, value}; }

// Bytes with plain colour become shares of 1, multiplied by alpha: red 200 at alpha 128 gives 200
// * 128 / 65025, about 0.39, and alpha itself about 0.5.
Colour4 Read(const std::uint8_t* pixel) {
  const float alpha = pixel[3];
  return Colour4{pixel[0] * alpha, pixel[1] * alpha, pixel[2] * alpha, 255 * alpha} *
         (1.f / (255 * 255));
}

void Write(Colour4 colour, std::uint8_t* pixel) {
  const float alpha = std::clamp(colour[3], 0.f, 1.f);
  const auto whole = static_cast<std::uint8_t>(alpha * 255 + 0.5f);
  if (whole == 0 && pixel[3] == 0) return;  // keeps the colour that nobody sees
  // Undoes the multiplication by alpha: 0.25 at alpha 0.5 is 0.25 * 510 = 127.5, stored as 128.
  // Alpha 0 has no colour to win back and must not divide.
  const float back = alpha > 0 ? 255 / alpha : 0;
  for (int i = 0; i < 3; ++i) {
    pixel[i] = static_cast<std::uint8_t>(std::clamp(colour[i] * back + 0.5f, 0.f, 255.f));
  }
  pixel[3] = whole;
}

// The pixels of a texture, read between their centers.
class Source {
 public:
  explicit Source(TextureStore& store) : bitmap_(store.ToBitmap()) {}

  // Reads a part of it from a copy that is halved so many times: for pictures that are shown small.
  void Halve(const Rect& part, int times) {
    const double step = 1 << times;
    // The part starts on a multiple of the step, so the same pixels are averaged together wherever
    // the part begins. With two halvings the step is 4 and a left edge of 10 becomes 8; on the
    // right a step is added, as far as the bitmap goes.
    const double left = std::floor(std::max(0.0, part.x) / step) * step;
    const double top = std::floor(std::max(0.0, part.y) / step) * step;
    const double right = std::min(part.right() + step, double(bitmap_->width()));
    const double bottom = std::min(part.bottom() + step, double(bitmap_->height()));
    const int width = int(right - left), height = int(bottom - top);
    // Less than one step would shrink to no pixels at all, so the full bitmap stays in use.
    if (width < step || height < step) return;
    auto copy = MakeRef<Bitmap>(width, height);
    copy->Copy(*bitmap_, {left, top, double(width), double(height)}, {});
    bitmap_ = copy->Scaled(int(width / step), int(height / step));
    // Lets callers go on using places of the full bitmap. If 20 pixels from 8 on became 5, place
    // 10 is read at (10 - 8) * 0.25 = 0.5. The true ratio is taken because the width need not be a
    // multiple of the step.
    x_ = {float(-left), float(bitmap_->width()) / float(width)};
    y_ = {float(-top), float(bitmap_->height()) / float(height)};
  }

  bool there() const { return bitmap_ && bitmap_->pixels(); }

  Colour4 At(float u, float v, bool smooth) const {
    u = (u + x_.shift) * x_.scale;
    v = (v + y_.shift) * y_.scale;
    if (!smooth) return Pixel(int(std::floor(u)), int(std::floor(v)));
    // Centers lie at halves, so 0.5 is taken off first: 2.5 reads pixel 2 alone, while 3 mixes
    // pixels 2 and 3 equally. Mixing colours multiplied by alpha keeps the hidden colour of clear
    // pixels out of the result.
    const float left = std::floor(u - 0.5f), top = std::floor(v - 0.5f);
    const float x = u - 0.5f - left, y = v - 0.5f - top;
    const int column = int(left), row = int(top);
    if (x == 0 && y == 0) return Pixel(column, row);
    const Colour4 upper = Pixel(column, row) * All(1 - x) + Pixel(column + 1, row) * All(x);
    const Colour4 lower = Pixel(column, row + 1) * All(1 - x) + Pixel(column + 1, row + 1) * All(x);
    return upper * All(1 - y) + lower * All(y);
  }

 private:
  Colour4 Pixel(int x, int y) const {
    // Places outside read the nearest edge pixel, which also serves the neighbours that `At` asks
    // for beyond the last column and row.
    x = std::clamp(x, 0, bitmap_->width() - 1);
    y = std::clamp(y, 0, bitmap_->height() - 1);
    return Read(bitmap_->pixels() + 4 * (std::size_t(y) * std::size_t(bitmap_->width()) + x));
  }
  struct Axis {
    float shift = 0, scale = 1;
  };
  Ref<Bitmap> bitmap_;
  Axis x_, y_;
};

// The matrix works on plain colour, so alpha is divided out before and multiplied in after, using
// the new alpha. Each row has four factors and an offset in units of 255: an offset of 51 adds
// 0.2.
Colour4 Change(const ColourMatrix& matrix, Colour4 colour) {
  const auto& n = matrix.numbers;
  const float alpha = colour[3], back = alpha > 0 ? 1 / alpha : 0;
  const Colour4 plain = {colour[0] * back, colour[1] * back, colour[2] * back, alpha};
  Colour4 result;
  for (std::size_t row = 0; row < 4; ++row) {
    const float* own = &n[row * 5];
    const float sum = own[0] * plain[0] + own[1] * plain[1] + own[2] * plain[2] +
                      own[3] * plain[3] + own[4] / 255;
    result[row] = std::clamp(sum, 0.f, 1.f);
  }
  return result * Colour4{result[3], result[3], result[3], 1};
}

// What a look does to each pixel, and how it comes onto what is there.
class Finish {
 public:
  // Keeps bare pointers to the colours and the mask, so what they point to must outlive this
  // object.
  explicit Finish(const Look& look) : blend_(look.blend), colours_(look.colours), mask_(look.mask) {
    if (mask_) shape_.emplace(*mask_->store);
  }

  // Colours change first, then the mask's alpha thins the result, then it is blended. `covered` is
  // the share of the pixel that is taken, from 0 to 1.
  void Put(Colour4& target, Colour4 colour, float covered, Point pixel) const {
    if (colours_) colour = Change(*colours_, colour);
    if (mask_ && shape_->there()) {
      const Point at = mask_->toStore * pixel;
      colour *= All(shape_->At(float(at.x), float(at.y), true)[3]);
    }
    switch (blend_) {
      case Blend::None:
        // Replaces rather than covers: a transparent colour clears the target as far as the pixel
        // is covered.
        target = colour * All(covered) + target * All(1 - covered);
        return;
      case Blend::Screen:
        colour *= All(covered);
        target = colour + target * (All(1) - colour);
        return;
      case Blend::Add:
        target += colour * All(covered);
        for (int i = 0; i < 4; ++i) target[i] = std::min(target[i], 1.f);
        return;
      case Blend::Erase:
        target *= All(1 - colour[3] * covered);
        return;
      default:
        // Blends without a case of their own are laid over the target like ordinary paint.
        colour *= All(covered);
        target = colour + target * All(1 - colour[3]);
    }
  }

 private:
  Blend blend_;
  const ColourMatrix* colours_;
  const Mask* mask_;
  std::optional<Source> shape_;
};

// Which pixels a convex outline covers, and how much of them. Hard edges take a pixel whole, by its
// center; soft ones fade out over one pixel.
class Cover {
 public:
  template <class Corner>
  Cover(std::span<const Corner> outline, bool softEdges) : reach_(softEdges ? 0.5 : 0) {
    const auto place = [&](std::size_t i) {
      const Corner& corner = outline[i % outline.size()];
      // Corners carry a depth to divide by, which gives their place on the picture.
      return Point{corner.x / corner.depth, corner.y / corner.depth};
    };
    from_ = to_ = place(0);
    double turning = 0;
    for (std::size_t i = 0; i < outline.size(); ++i) {
      const Point a = place(i), b = place(i + 1);
      // Adds up to twice the area, with a sign that tells which way round the corners go.
      turning += a.x * b.y - a.y * b.x;
      from_ = {std::min(from_.x, a.x), std::min(from_.y, a.y)};
      to_ = {std::max(to_.x, a.x), std::max(to_.y, a.y)};
    }
    for (std::size_t i = 0; i < outline.size() && softEdges; ++i) {
      const Point from = place(i), way = place(i + 1) - from;
      // The sign turns the normals inwards for either direction of the corners. For a side from
      // (0, 0) to (10, 0) of a square that reaches down to y = 10, the normal is (0, 1), and a
      // point at y = 3 lies 3 inside.
      const double length = std::hypot(way.x, way.y) * (turning < 0 ? -1 : 1);
      // Two corners at one place make no edge, and would divide by zero.
      if (length == 0) continue;
      const double x = -way.y / length, y = way.x / length;
      edges_.push_back({x, y, -x * from.x - y * from.y});
    }
  }

  struct Range {
    int first, end;
  };
  Range columns(int first, int end) const { return Inside(from_.x, to_.x, first, end); }
  Range rows(int first, int end) const { return Inside(from_.y, to_.y, first, end); }

  double ShareAt(Point center) const {
    double share = 1;
    // The nearest edge decides: a center right on it is half covered, one half a pixel inside is
    // full, and one half a pixel outside gets 0.
    for (const Slope& edge : edges_) share = std::min(share, edge(center) + 0.5);
    return share;
  }

 private:
  Range Inside(double from, double to, int first, int end) const {
    // Takes pixels whose centers lie between the bounds, widened by `reach_`. Without widening,
    // 2.3 to 7.6 gives first 2 and end 8, so pixels 2 to 7. Outside the canvas `end` may fall to
    // `first` or below, and the loops then do nothing.
    return {std::max(first, int(std::ceil(from - 0.5 - reach_))),
            std::min(end, int(std::ceil(to - 0.5 + reach_)))};
  }

  double reach_;
  Point from_, to_;
  std::vector<Slope> edges_;  // how far a point lies inside of each
};

}  // namespace

// The area must lie inside the target, as pixels are read here and written at the end without a
// check of the bounds.
BitmapPainter::BitmapPainter(Bitmap& target, const Rect& area) : target_(target) {
  Canvas& canvas = canvases_.emplace_back();
  canvas.x = int(area.x);
  canvas.y = int(area.y);
  canvas.width = int(area.width);
  canvas.height = int(area.height);
  canvas.pixels.resize(std::size_t(canvas.width) * std::size_t(canvas.height));
  for (int y = canvas.y; y < canvas.y + canvas.height; ++y) {
    const std::uint8_t* row = target.pixels() + 4 * std::size_t(y) * std::size_t(target.width());
    for (int x = canvas.x; x < canvas.x + canvas.width; ++x) canvas.at(x, y) = Read(row + 4 * x);
  }
}

BitmapPainter::~BitmapPainter() {
  Canvas& canvas = canvases_.front();
  std::uint8_t* pixels = target_.WritePixels();
  for (int y = canvas.y; y < canvas.y + canvas.height; ++y) {
    std::uint8_t* row = pixels + 4 * std::size_t(y) * std::size_t(target_.width());
    for (int x = canvas.x; x < canvas.x + canvas.width; ++x) {
      Colour4 colour = canvas.at(x, y);
      // An opaque bitmap stays so, even where something was erased.
      if (target_.opaque()) colour[3] = 1;
      Write(colour, row + 4 * x);
    }
  }
}

void BitmapPainter::Fill(const Look& look, const Ink& ink, std::span<const Corner> outline) {
  std::optional<Source> source;
  if (ink.store) source.emplace(*ink.store);
  if (source && !source->there()) return;
  if (ink.halved > 0) {
    const auto across = [](const Corner& a, const Corner& b) { return a.u < b.u; };
    const auto down = [](const Corner& a, const Corner& b) { return a.v < b.v; };
    // The box of the outline in the texture bounds what has to be copied and shrunk.
    const auto [left, right] = std::minmax_element(outline.begin(), outline.end(), across);
    const auto [top, bottom] = std::minmax_element(outline.begin(), outline.end(), down);
    source->Halve({left->u, top->v, right->u - left->u, bottom->v - top->v}, ink.halved);
  }
  const TexturePlane plane(outline);
  if (plane.area == 0) return;

  Canvas& canvas = canvases_.back();
  const Cover cover(outline, ink.softEdges);
  const Cover::Range columns = cover.columns(canvas.x, canvas.x + canvas.width);
  const Cover::Range rows = cover.rows(canvas.y, canvas.y + canvas.height);
  const Finish finish(look);
  // Red stands in the lowest byte and alpha in the highest: 0xFF0000FF is full red. Nothing here
  // multiplies the colour by its alpha.
  const Colour4 tint = Colour4{float(ink.colour & 0xFF), float(ink.colour >> 8 & 0xFF),
                               float(ink.colour >> 16 & 0xFF), float(ink.colour >> 24)} /
                       255.f;
  for (int row = rows.first; row < rows.end; ++row) {
    for (int column = columns.first; column < columns.end; ++column) {
      const Point at{column + 0.5, row + 0.5};
      const double covered = cover.ShareAt(at);
      // Soft ranges reach past the outline, and the corners of its box may lie well outside, where
      // the share is 0 or negative.
      if (covered <= 0) continue;
      Colour4 colour = tint;
      if (source) {
        const Point texel = plane.TexelAt(at);
        colour *= source->At(float(texel.x), float(texel.y), ink.smooth);
      }
      finish.Put(canvas.at(column, row), colour, float(covered), at);
    }
  }
}

// Opens a canvas just large enough for the clip's box within the painter's area, rounded outwards
// so that pixels cut by the box are kept: 2.3 to 7.6 becomes x 2 and width 6. The look is stored
// for `EndLayer`; what is drawn inside uses the one returned.
Look BitmapPainter::BeginLayer(const Look& look) {
  const Canvas& outer = canvases_.front();
  const Rect whole{double(outer.x), double(outer.y), double(outer.width), double(outer.height)};
  const Rect shown = look.clip->box().Intersect(whole);
  Canvas canvas;
  canvas.x = int(std::floor(shown.x));
  canvas.y = int(std::floor(shown.y));
  canvas.width = int(std::ceil(shown.right())) - canvas.x;
  canvas.height = int(std::ceil(shown.bottom())) - canvas.y;
  canvas.pixels.assign(std::size_t(canvas.width) * std::size_t(canvas.height), kClear);
  canvas.look = look;
  canvases_.push_back(std::move(canvas));
  return look.Inside();
}

void BitmapPainter::EndLayer() {
  Canvas layer = std::move(canvases_.back());
  // Taken off before blending, so that `canvases_.back()` is the canvas below.
  canvases_.pop_back();
  const Finish finish(layer.look);
  const auto alpha = All(float(layer.look.alpha));
  for (int y = layer.y; y < layer.y + layer.height; ++y) {
    for (int x = layer.x; x < layer.x + layer.width; ++x) {
      // All four numbers are scaled, as the colour is multiplied by alpha already.
      const Colour4 colour = layer.at(x, y) * alpha;
      finish.Put(canvases_.back().at(x, y), colour, 1, {x + 0.5, y + 0.5});
    }
  }
}

}  // namespace platform::draw2d
