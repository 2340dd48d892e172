#include "platform/draw2d/paint/painter.h"

#include <algorithm>
#include <cmath>

#include "platform/draw2d/texture/texture.h"

namespace platform::draw2d {
namespace {

constexpr double kNearlyWhole = 0.01;  // a picture this close to its natural size is drawn sharp

// Thin lines grow to the next whole pixel: one of less than a pixel would vanish between two of
// them, and lines of equal width look alike wherever they stand.
void GrowLine(double& from, double& to) {
  constexpr double kThin = 3;
  const double width = to - from, missing = std::round(width) - width;
  if (width >= kThin || missing <= 0) return;
  from -= missing / 2;
  to += missing / 2;
}

// Multiplied by alpha, red in the lowest byte.
std::uint32_t Multiplied(std::uint32_t argb, double alpha) {
  const double a = std::clamp(alpha, 0.0, 1.0) * (argb >> 24);
  const auto whole = static_cast<std::uint32_t>(a + 0.5);
  if ((argb & 0xFFFFFF) == 0xFFFFFF) return whole * 0x01010101u;
  const auto channel = [&](int shift) {
    return static_cast<std::uint32_t>((argb >> shift & 0xFF) * a / 255 + 0.5);
  };
  return whole << 24 | channel(0) << 16 | channel(8) << 8 | channel(16);
}

// Where the pixels of a trimmed picture stand when its whole frame fills `area`.
Rect InFrame(const Texture& texture, const Rect& area) {
  const double width = texture.width(), height = texture.height();
  const Rect part = texture.area();
  if (part.x == 0 && part.y == 0 && part.width == width && part.height == height) return area;
  if (width <= 0 || height <= 0) return {};
  const double x = area.width / width, y = area.height / height;
  return {area.x + part.x * x, area.y + part.y * y, part.width * x, part.height * y};
}

Corners InFrame(const Texture& texture, const Corners& corners) {
  const Rect share = InFrame(texture, Rect{0, 0, 1, 1});
  const auto at = [&](double x, double y) {
    const Point top = corners[0] + (corners[1] - corners[0]) * x;
    const Point bottom = corners[2] + (corners[3] - corners[2]) * x;
    return top + (bottom - top) * y;
  };
  return {at(share.x, share.y), at(share.right(), share.y), at(share.x, share.bottom()),
          at(share.right(), share.bottom())};
}

// How deep each corner lies when the picture is seen as a leaning rectangle: found by the point
// where the diagonals cross. All 1 when it does not lean, or cannot be seen so.
std::array<double, 4> DepthsOf(const Corners& p) {
  constexpr std::array<double, 4> kFlat = {1, 1, 1, 1};
  const Point lean = p[0] + p[3] - p[1] - p[2];
  if (std::abs(lean.x) + std::abs(lean.y) < 1e-3) return kFlat;
  const Point down = p[3] - p[0], up = p[2] - p[1], across = p[1] - p[0];
  const double area = down.x * up.y - down.y * up.x;
  if (area == 0) return kFlat;
  const double s = (across.x * up.y - across.y * up.x) / area;      // on the way from 0 to 3
  const double t = (across.x * down.y - across.y * down.x) / area;  // from 1 to 2
  constexpr double kLeast = 1e-3;
  if (s < kLeast || t < kLeast || s > 1 - kLeast || t > 1 - kLeast) return kFlat;
  return {1 - s, 1 - t, t, s};
}

// A picture that is shown at less than 0.6 of its size would lose pixels and flicker.
int HalvedFor(const Rect& source, double shownArea) {
  constexpr double kFirst = 1 / (0.6 * 0.6);
  int times = 0;
  for (double area = source.width * source.height / kFirst; area > shownArea; area /= 4) ++times;
  return std::min(times, 6);
}

}  // namespace

void Painter::Draw(const Look& look, const Texture& texture, const Rect& area, std::uint32_t colour,
                   bool smooth) {
  TextureStore* store = texture.store();
  if (!store) return;
  const Ink ink{store, Multiplied(colour, look.alpha), smooth, false};
  FillUpright(look, ink, InFrame(texture, area), texture.pixels());
}

void Painter::Draw(const Look& look, const Texture& texture, const Corners& corners,
                   std::uint32_t colour, bool smooth) {
  TextureStore* store = texture.store();
  if (!store) return;
  const Ink ink{store, Multiplied(colour, look.alpha), smooth, true};
  FillCorners(look, ink, InFrame(texture, corners), texture.pixels());
}

void Painter::Draw(const Look& look, const Texture& texture, std::span<const Piece> pieces,
                   std::uint32_t colour) {
  TextureStore* store = texture.store();
  if (!store) return;
  const Ink ink{store, Multiplied(colour, look.alpha), true, false};
  const Rect whole = texture.pixels();
  for (const Piece& piece : pieces) {
    const Rect source{whole.x + piece.source.x, whole.y + piece.source.y, piece.source.width,
                      piece.source.height};
    FillUpright(look, ink, piece.area, source);
  }
}

void Painter::Fill(const Look& look, const Rect& area, std::uint32_t colour) {
  FillUpright(look, {nullptr, Multiplied(colour, look.alpha), true, false}, area, {});
}

void Painter::Fill(const Look& look, const Corners& corners, std::uint32_t colour) {
  FillCorners(look, {nullptr, Multiplied(colour, look.alpha), true, true}, corners, {});
}

void Painter::FillUpright(const Look& look, Ink ink, const Rect& area, const Rect& source) {
  const Matrix& m = look.matrix;
  if (!m.upright()) return FillCorners(look, ink, CornersOf(area), source);
  double left = m.a * area.x + m.tx, right = left + m.a * area.width;
  double top = m.d * area.y + m.ty, bottom = top + m.d * area.height;
  if (ink.store && !look.moving && std::abs(right - left - source.width) < kNearlyWhole &&
      std::abs(bottom - top - source.height) < kNearlyWhole) {
    left = std::round(left);
    top = std::round(top);
    right = left + source.width;
    bottom = top + source.height;
  }
  double u0 = source.x, u1 = source.right(), v0 = source.y, v1 = source.bottom();
  if (left > right) std::swap(left, right), std::swap(u0, u1);
  if (top > bottom) std::swap(top, bottom), std::swap(v0, v1);

  if (!ink.store) {
    GrowLine(left, right);
    GrowLine(top, bottom);
  }

  const Rect& box = look.clip->box();
  if (left == right || top == bottom) return;
  if (left >= box.right() || right <= box.x || top >= box.bottom() || bottom <= box.y) return;
  if (!look.clip->upright()) return FillCorners(look, ink, CornersOf(area), source);
  if (ink.smooth) ink.halved = HalvedFor(source, (right - left) * (bottom - top));
  // What the clip cuts off is cut off the texture too.
  const double perX = (u1 - u0) / (right - left), perY = (v1 - v0) / (bottom - top);
  if (left < box.x) u0 += (box.x - left) * perX, left = box.x;
  if (top < box.y) v0 += (box.y - top) * perY, top = box.y;
  if (right > box.right()) u1 -= (right - box.right()) * perX, right = box.right();
  if (bottom > box.bottom()) v1 -= (bottom - box.bottom()) * perY, bottom = box.bottom();
  const auto x0 = float(left), x1 = float(right), y0 = float(top), y1 = float(bottom);
  const std::array<Corner, 4> outline = {{{x0, y0, 1, float(u0), float(v0)},
                                          {x1, y0, 1, float(u1), float(v0)},
                                          {x1, y1, 1, float(u1), float(v1)},
                                          {x0, y1, 1, float(u0), float(v1)}}};
  Fill(look, ink, outline);
}

void Painter::FillCorners(const Look& look, Ink ink, const Corners& corners, const Rect& source) {
  Corners on;
  for (int i = 0; i < 4; ++i) on[i] = look.matrix * corners[i];
  const Rect extent = ExtentOf(on);
  const Rect& box = look.clip->box();
  if (extent.empty() || extent.Intersect(box).empty()) return;

  constexpr int kMost = 40;
  std::array<Corner, kMost> outline, kept;
  const std::array<double, 4> depths = DepthsOf(on);
  const Corners texels = CornersOf(source);
  constexpr std::array<int, 4> kAround = {0, 1, 3, 2};
  int count = 0;
  for (const int i : kAround) {
    const double depth = depths[i];
    outline[count++] = {float(on[i].x * depth), float(on[i].y * depth), float(depth),
                        float(texels[i].x), float(texels[i].y)};
  }
  const bool whole = look.clip->upright() && extent.x >= box.x && extent.y >= box.y &&
                     extent.right() <= box.right() && extent.bottom() <= box.bottom();
  const auto cut = [&](Point from, Point to) {
    const Point way = to - from;
    const auto inside = [&](const Corner& p) {
      return float(way.x * (p.y - from.y * p.depth) - way.y * (p.x - from.x * p.depth));
    };
    int many = 0;
    for (int i = 0; i < count && many + 2 <= kMost; ++i) {
      const Corner &a = outline[i], &b = outline[(i + 1) % count];
      const float at = inside(a), next = inside(b);
      if (at >= 0) kept[many++] = a;
      if ((at > 0 && next < 0) || (at < 0 && next > 0)) {
        const float t = at / (at - next);
        const auto mix = [&](float one, float other) { return one + (other - one) * t; };
        kept[many++] = {mix(a.x, b.x), mix(a.y, b.y), mix(a.depth, b.depth), mix(a.u, b.u),
                        mix(a.v, b.v)};
      }
    }
    std::swap(outline, kept);
    count = many;
  };
  if (!whole) look.clip->ForEachEdge(cut);
  ink.softEdges = true;
  if (ink.smooth) {
    const Point down = on[3] - on[0], up = on[2] - on[1];
    ink.halved = HalvedFor(source, std::abs(down.x * up.y - down.y * up.x) / 2);
  }
  if (count >= 3) Fill(look, ink, std::span<const Corner>(outline.data(), std::size_t(count)));
}

}  // namespace platform::draw2d
