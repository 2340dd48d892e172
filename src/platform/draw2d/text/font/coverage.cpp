#include "platform/draw2d/text/font/coverage.h"

#include <algorithm>
#include <cmath>

#include "base/rounding.h"

namespace platform::draw2d {
namespace {

constexpr int kFine = 4;             // dots per pixel: solid outlines need smooth edges
constexpr int kBigGlyph = 96;        // pixels; above, two dots are enough
constexpr double kWidestBlur = 128;  // pixels

// Coverage on a finer grid, as real numbers, with its place in dots.
struct Field {
  int left = 0, top = 0, width = 0, height = 0;
  std::vector<float> dots{};

  float at(int x, int y) const {
    x -= left, y -= top;
    const bool inside = x >= 0 && y >= 0 && x < width && y < height;
    return inside ? dots[std::size_t(y) * width + x] : 0.f;
  }
};

Field Magnify(const Coverage& glyph, int fine) {
  Field field{(glyph.left - 1) * fine, (glyph.top - 1) * fine, (glyph.width + 2) * fine,
              (glyph.height + 2) * fine};
  field.dots.resize(std::size_t(field.width) * field.height);
  const auto pixel = [&](int x, int y) -> float {
    const bool inside = x >= 0 && y >= 0 && x < glyph.width && y < glyph.height;
    return inside ? glyph.pixels[std::size_t(y) * glyph.width + x] / 255.f : 0.f;
  };
  auto* dot = field.dots.data();
  for (int row = 0; row < field.height; ++row) {
    const float y = (row + 0.5f) / fine - 1.5f;
    const int y0 = static_cast<int>(std::floor(y));
    for (int column = 0; column < field.width; ++column) {
      const float x = (column + 0.5f) / fine - 1.5f;
      const int x0 = static_cast<int>(std::floor(x));
      const float upper = std::lerp(pixel(x0, y0), pixel(x0 + 1, y0), x - x0);
      const float lower = std::lerp(pixel(x0, y0 + 1), pixel(x0 + 1, y0 + 1), x - x0);
      *dot++ = std::lerp(upper, lower, y - y0);
    }
  }
  return field;
}

// Averages over `extent` dots along rows of `count` dots that lie `step` apart.
void BlurRow(const float* from, float* to, int count, int step, double extent, int reach) {
  const double half = std::max(0.0, (extent - 1) / 2);
  const int whole = static_cast<int>(half);
  const float edge = static_cast<float>(half - whole);
  const float share = static_cast<float>(1 / (2 * half + 1));
  const auto in = [&](int i) { return i >= 0 && i < count ? from[std::ptrdiff_t(i) * step] : 0.f; };
  double sum = 0;  // of the dots that count whole
  for (int i = -reach - whole; i < -reach + whole; ++i) sum += in(i);
  for (int i = -reach; i < count + reach; ++i) {
    sum += in(i + whole);
    const float ends = edge * (in(i - whole - 1) + in(i + whole + 1));
    to[std::ptrdiff_t(i + reach) * step] = (static_cast<float>(sum) + ends) * share;
    sum -= in(i - whole);
  }
}

Field Blur(const Field& field, double x, double y) {
  const int reachX = static_cast<int>(std::ceil(std::max(0.0, (x - 1) / 2)));
  const int reachY = static_cast<int>(std::ceil(std::max(0.0, (y - 1) / 2)));
  const int width = field.width + 2 * reachX, height = field.height + 2 * reachY;
  std::vector<float> across(std::size_t(width) * field.height);
  for (int row = 0; row < field.height; ++row) {
    BlurRow(&field.dots[std::size_t(row) * field.width], &across[std::size_t(row) * width],
            field.width, 1, x, reachX);
  }
  Field blurred{field.left - reachX, field.top - reachY, width, height};
  blurred.dots.resize(std::size_t(width) * height);
  for (int column = 0; column < width; ++column) {
    BlurRow(&across[column], &blurred.dots[column], field.height, width, y, reachY);
  }
  return blurred;
}

// Back to pixels: the average of the dots in each.
Coverage Reduce(const Field& field, int fine) {
  const auto down = [&](int dots) { return base::FloorInt(double(dots) / fine); };
  Coverage coverage{down(field.left), down(field.top)};
  coverage.width = down(field.left + field.width + fine - 1) - coverage.left;
  coverage.height = down(field.top + field.height + fine - 1) - coverage.top;
  coverage.pixels.reserve(std::size_t(coverage.width) * coverage.height);
  for (int row = 0; row < coverage.height; ++row) {
    for (int column = 0; column < coverage.width; ++column) {
      float sum = 0;
      for (int dot = 0; dot < fine * fine; ++dot) {
        sum += field.at((coverage.left + column) * fine + dot % fine,
                        (coverage.top + row) * fine + dot / fine);
      }
      const float share = sum / static_cast<float>(fine * fine);
      coverage.pixels.push_back(static_cast<std::uint8_t>(std::lround(share * 255)));
    }
  }
  return coverage;
}

// `above` on top of `below`.
Field Unite(const Field& above, const Field& below, float alpha) {
  Field all{std::min(above.left, below.left), std::min(above.top, below.top)};
  all.width = std::max(above.left + above.width, below.left + below.width) - all.left;
  all.height = std::max(above.top + above.height, below.top + below.height) - all.top;
  all.dots.reserve(std::size_t(all.width) * all.height);
  for (int y = all.top; y < all.top + all.height; ++y) {
    for (int x = all.left; x < all.left + all.width; ++x) {
      const float cover = above.at(x, y);
      all.dots.push_back(cover + (1 - cover) * alpha * below.at(x, y));
    }
  }
  return all;
}

}  // namespace

std::vector<Coverage> PaintHalos(const Coverage& glyph, std::span<const Halo> halos) {
  const int fine = std::max(glyph.width, glyph.height) > kBigGlyph ? kFine / 2 : kFine;
  const auto dots = [&](double pixels) { return std::clamp(pixels, 0.0, kWidestBlur) * fine; };
  std::vector<Coverage> painted;
  Field source = Magnify(glyph, fine);
  for (const Halo& halo : halos) {
    Field field = source;
    for (int i = 0; i < halo.times; ++i) field = Blur(field, dots(halo.blurX), dots(halo.blurY));
    for (float& dot : field.dots) dot = std::min(1.f, dot * static_cast<float>(halo.strength));
    field.left += base::RoundInt(halo.x * fine);
    field.top += base::RoundInt(halo.y * fine);
    painted.push_back(Reduce(field, fine));
    if (&halo != &halos.back()) source = Unite(source, field, static_cast<float>(halo.alpha));
  }
  return painted;
}

}  // namespace platform::draw2d
