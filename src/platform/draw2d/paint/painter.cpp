#include "platform/draw2d/paint/painter.h"

#include <algorithm>
#include <cmath>

#include "platform/draw2d/texture/texture.h"

namespace platform::draw2d {
namespace {

constexpr double kNearlyWhole = 0.01;  // a picture this close to its natural size is drawn sharp
constexpr double kTie = 1.0 / 16;      // an edge this close to a pixel's center is on it

// One axis of an upright picture: where it stands on the target, and what of the texture stands
// there.
struct Stretch {
  Stretch(double from, double to, double start, double end)
      : from(std::min(from, to)), to(std::max(from, to)), start(start), end(end) {
    if (from > to) std::swap(this->start, this->end);
  }
  double length() const { return to - from; }
  double texels() const { return std::abs(end - start); }

  bool natural() const { return std::abs(length() - texels()) < kNearlyWhole; }
  void PutOnWholePixels() {
    from = std::floor(from + 0.5 + kTie);
    to = from + texels();
  }
  // An edge on the center of a pixel gives that pixel away, on every card and in the way in which
  // sharp pictures do: the parts of one picture meet without a gap. Only after `Cut`.
  void ClearCenters() {
    for (double* edge : {&from, &to}) {
      const double next = static_cast<int>(*edge) + 1;
      if (std::abs(next - 0.5 - *edge) <= kTie) *edge = next;
    }
  }
  // A line that is thinner than so many pixels grows to the next whole one.
  void GrowLine(double thin) {
    const double missing = std::round(length()) - length();
    if (length() >= thin || missing <= 0) return;
    from -= missing / 2;
    to += missing / 2;
  }
  // What the clip cuts off is cut off the texture too.
  void Cut(double first, double last) {
    const double step = (end - start) / length();
    if (from < first) start += (first - from) * step, from = first;
    if (to > last) end -= (to - last) * step, to = last;
  }

  double from, to;    // pixels of the target
  double start, end;  // pixels of the store
};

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
// where the diagonals cross. All 1 when it does not lean; none when they do not cross, as in a
// picture that is folded.
std::optional<std::array<double, 4>> DepthsOf(const Corners& p) {
  constexpr std::array<double, 4> kFlat = {1, 1, 1, 1};
  const Point lean = p[0] + p[3] - p[1] - p[2];
  if (std::abs(lean.x) + std::abs(lean.y) < 1e-3) return kFlat;
  const Point down = p[3] - p[0], up = p[2] - p[1], across = p[1] - p[0];
  const double area = down.x * up.y - down.y * up.x;
  if (area == 0) return {};
  const double s = (across.x * up.y - across.y * up.x) / area;      // on the way from 0 to 3
  const double t = (across.x * down.y - across.y * down.x) / area;  // from 1 to 2
  constexpr double kLeast = 1e-3;
  if (s < kLeast || t < kLeast || s > 1 - kLeast || t > 1 - kLeast) return {};
  return {{1 - s, 1 - t, t, s}};
}

double AreaOf(Point a, Point b, Point c) {
  const Point one = b - a, other = c - a;
  return std::abs(one.x * other.y - one.y * other.x) / 2;
}

// A picture that is shown at less than 0.6 of its size would lose pixels and flicker.
int HalvedFor(const Rect& source, double shownArea) {
  constexpr double kFirst = 1 / (0.6 * 0.6);
  int times = 0;
  for (double area = source.width * source.height / kFirst; area > shownArea; area /= 4) ++times;
  return std::min(times, 6);
}

}  // namespace

Painter::Corner Painter::Corner::Between(const Corner& a, const Corner& b, float share) {
  const auto mix = [&](float one, float other) { return one + (other - one) * share; };
  return {mix(a.x, b.x), mix(a.y, b.y), mix(a.depth, b.depth), mix(a.u, b.u), mix(a.v, b.v)};
}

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
  const ClipArea& clip = *look.clip;
  if (!m.upright() || !clip.upright()) return FillCorners(look, ink, CornersOf(area), source);
  Stretch x(m.a * area.x + m.tx, m.a * area.right() + m.tx, source.x, source.right());
  Stretch y(m.d * area.y + m.ty, m.d * area.bottom() + m.ty, source.y, source.bottom());
  if (ink.store && !look.moving && x.natural() && y.natural()) {
    x.PutOnWholePixels();
    y.PutOnWholePixels();
  }
  // Nothing vanishes between two pixels, and plain lines of one width look alike wherever they
  // stand. Pictures may be parts of a bigger one: they grow only when they must.
  const double thin = ink.store ? 1 : 3;
  x.GrowLine(thin);
  y.GrowLine(thin);

  const Rect& box = clip.box();
  if (x.length() == 0 || y.length() == 0) return;
  if (x.from >= box.right() || x.to <= box.x || y.from >= box.bottom() || y.to <= box.y) return;
  if (ink.smooth) ink.halved = HalvedFor(source, x.length() * y.length());
  x.Cut(box.x, box.right());
  y.Cut(box.y, box.bottom());
  if (!look.moving) {
    x.ClearCenters();
    y.ClearCenters();
  }
  const auto corner = [](double x, double y, double u, double v) {
    return Corner{float(x), float(y), 1, float(u), float(v)};
  };
  const std::array<Corner, 4> outline = {
      corner(x.from, y.from, x.start, y.start), corner(x.to, y.from, x.end, y.start),
      corner(x.to, y.to, x.end, y.end), corner(x.from, y.to, x.start, y.end)};
  Fill(look, ink, outline);
}

void Painter::FillCorners(const Look& look, Ink ink, const Corners& corners, const Rect& source) {
  Corners on;
  for (int i = 0; i < 4; ++i) on[i] = look.matrix * corners[i];
  const Rect extent = ExtentOf(on);
  const Rect& box = look.clip->box();
  if (extent.empty() || extent.Intersect(box).empty()) return;

  const bool whole = look.clip->upright() && extent.x >= box.x && extent.y >= box.y &&
                     extent.right() <= box.right() && extent.bottom() <= box.bottom();
  if (ink.smooth) {
    ink.halved = HalvedFor(source, AreaOf(on[0], on[1], on[2]) + AreaOf(on[1], on[2], on[3]));
  }
  const auto depths = DepthsOf(on);
  const Corners texels = CornersOf(source);
  const auto fill = [&](std::initializer_list<int> around) {
    std::array<Corner, 40> outline;
    int count = 0;
    for (const int i : around) {
      const double depth = depths ? (*depths)[i] : 1;
      outline[count++] = {float(on[i].x * depth), float(on[i].y * depth), float(depth),
                          float(texels[i].x), float(texels[i].y)};
    }
    const auto cut = [&](Point from, Point to) {
      const Point way = to - from;
      const auto inside = [&](const Corner& p) {
        return float(way.x * (p.y - from.y * p.depth) - way.y * (p.x - from.x * p.depth));
      };
      count = CutOutline(outline, count, inside, &Corner::Between);
    };
    if (!whole) look.clip->ForEachEdge(cut);
    if (count >= 3) Fill(look, ink, std::span<const Corner>(outline.data(), std::size_t(count)));
  };
  ink.softEdges = true;
  if (depths) return fill({0, 1, 3, 2});
  fill({0, 1, 2});
  fill({1, 3, 2});
}

}  // namespace platform::draw2d
