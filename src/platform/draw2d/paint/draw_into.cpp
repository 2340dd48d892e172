/*
 * Draws nodes and bitmaps into a bitmap and builds pictures with effects from such drawings. Both
 * forms of DrawInto turn their options into a Look and go through InBands, which gives each
 * horizontal band a painter and a clip of its own. WithEffects feeds the result of one effect into
 * the next, and draws the picture over its light by way of DrawInto.
 */
#include "platform/draw2d/paint/draw_into.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/numbers/rounding.h"
#include "platform/draw2d/paint/bitmap_painter.h"
#include "platform/draw2d/text/font/coverage.h"
#include "platform/draw2d/texture/texture.h"
#include "platform/draw2d/tree/node.h"

namespace platform::draw2d {
namespace {

constexpr int kMostPixels = 4'000'000;  // worked on at once

// Draws band by band, so that big targets need little memory.
template <class Draw>
void InBands(Bitmap& target, const DrawOptions& options, const Rect& extent, Draw draw) {
  const Rect all{0, 0, double(target.width()), double(target.height())};
  const ClipArea clip(options.clip ? options.clip->Intersect(all) : all);
  const Rect reached = extent.Intersect(clip.box());
  // Rounded outwards, so that pixels covered in part are worked on too: 10.2 to 20.5 becomes 10 to
  // 21.
  const int left = base::FloorInt(reached.x), right = base::CeilInt(reached.right());
  const int top = base::FloorInt(reached.y), bottom = base::CeilInt(reached.bottom());
  if (left >= right || top >= bottom) return;
  Look look;
  look.matrix = options.matrix;
  look.alpha = std::clamp(options.alpha, 0.0, 1.0);
  look.blend = options.blend;
  // Points into the options, which outlive every band.
  if (options.colours) look.colours = &*options.colours;
  // A reach 1000 pixels wide gives 4000 rows at once, so a height of 10000 takes bands of 4000,
  // 4000 and 2000 rows. A reach wider than the limit still advances by one row.
  const int rows = std::max(1, kMostPixels / (right - left));
  for (int y = top; y < bottom; y += rows) {
    const Rect band{double(left), double(y), double(right - left),
                    double(std::min(rows, bottom - y))};
    // The band is cut out of the exact clip, so its edges between pixels are kept although the
    // band itself is whole.
    const ClipArea area(&clip, band, {});
    look.clip = &area;
    BitmapPainter painter(target, band);
    draw(painter, look);
  }
}

void PutLight(Bitmap& target, const Coverage& light, std::uint32_t rgb) {
  const auto width = std::size_t(light.width), height = std::size_t(light.height);
  if (width == 0 || height == 0) return;
  std::vector<std::uint8_t> rgba(4 * width * height);
  for (std::size_t i = 0; i < width * height; ++i) {
    // Red comes first in memory: 0xFF8000 gives 255, 128, 0. The colour is not multiplied by the
    // coverage, which goes into the alpha byte alone.
    for (int c = 0; c < 3; ++c) rgba[4 * i + c] = std::uint8_t(rgb >> (16 - 8 * c));
    rgba[4 * i + 3] = light.pixels[i];
  }
  const Bitmap picture(light.width, light.height, std::move(rgba));
  target.Copy(picture, {0, 0, double(width), double(height)},
              {double(light.left), double(light.top)});
}

}  // namespace

void DrawInto(Bitmap& target, const Node& node, const DrawOptions& options) {
  // How far the node reaches is not asked, so the whole target counts as its extent and only the
  // clip narrows it.
  const Rect all{0, 0, double(target.width()), double(target.height())};
  InBands(target, options, all,
          [&](Painter& painter, const Look& look) { node.DrawContent(painter, look); });
}

void DrawInto(Bitmap& target, const Bitmap& source, const DrawOptions& options) {
  if (!source.pixels()) return;
  // Shrunk by much, every pixel still counts.
  const double x = options.matrix.scaleX(), y = options.matrix.scaleY();
  const Rect area{0, 0, double(source.width()), double(source.height())};
  Ref<Bitmap> shown = source.Clone();
  if (options.smoothing && x > 0 && y > 0 && std::min(x, y) <= 0.5) {
    const auto size = [](int length, double scale) {
      // At least one pixel stays, and no side grows: 3 pixels at 0.1 give 1, and 100 pixels at a
      // scale of 2 stay 100.
      return std::clamp(base::RoundInt(length * scale), 1, length);
    };
    shown = source.Scaled(size(source.width(), x), size(source.height(), y));
  }
  const Ref<Texture> texture = Texture::Make(shown);
  InBands(target, options, options.matrix.Extent(area), [&](Painter& painter, const Look& look) {
    // The area keeps the size of the source even when a shrunk copy is shown, because the matrix
    // still holds the scale. At 0.25, 100 units cover 25 pixels and meet 25 texels.
    painter.Draw(look, *texture, area, kWhite, options.smoothing);
  });
}

Ref<Bitmap> WithEffects(const Bitmap& bitmap, const TextEffects& effects) {
  // With an empty list this copy is the answer; the given bitmap is not changed.
  Ref<Bitmap> result = bitmap.Clone();
  for (const TextEffect& effect : effects) {
    const Ref<Bitmap> upper = result;
    result = MakeRef<Bitmap>(bitmap.width(), bitmap.height());
    if (const auto* colours = std::get_if<ColourMatrix>(&effect)) {
      DrawInto(*result, *upper, {.colours = *colours});
      continue;
    }
    Halo halo;
    std::uint32_t colour = 0;
    const auto take = [&](const auto& light) {
      colour = light.colour & 0xFFFFFF;
      halo.blurX = light.blurX;
      halo.blurY = light.blurY;
      halo.strength = light.strength;
      halo.alpha = light.alpha;
      halo.times = light.quality;
    };
    if (const auto* glow = std::get_if<Glow>(&effect)) take(*glow);
    if (const auto* shadow = std::get_if<DropShadow>(&effect)) {
      take(*shadow);
      // The angle is in degrees: 0 moves the shadow by its distance along x. A glow leaves the
      // offset of the halo as it is.
      const Point fall =
          Matrix::Turn(shadow->angle * std::numbers::pi / 180) * Point{shadow->distance, 0};
      halo.x = fall.x;
      halo.y = fall.y;
    }
    Coverage shape{.width = bitmap.width(), .height = bitmap.height()};
    const std::size_t count = std::size_t(shape.width) * std::size_t(shape.height);
    shape.pixels.resize(count);
    // Only the alpha byte of each pixel shapes the light; the colours of the picture do not
    // matter.
    for (std::size_t i = 0; i < count; ++i) shape.pixels[i] = upper->pixels()[4 * i + 3];
    const Coverage light = PaintHalos(shape, std::span(&halo, 1)).front();
    // The light must come first, so that the picture lies upon it.
    PutLight(*result, light, colour);
    DrawInto(*result, *upper);
  }
  return result;
}

}  // namespace platform::draw2d
