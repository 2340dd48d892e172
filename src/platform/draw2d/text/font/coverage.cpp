/*
 * Paints the glow, outline or shadow of a glyph. PaintHalos spreads the coverage over a grid of
 * finer dots, then for each halo blurs a copy by rows and columns, strengthens and moves it, and
 * averages it back to pixels. Unite lays the source over the new halo to make the source of the
 * next, so the order of the halos matters. Fields carry their place in dots and grow with each
 * blur, so that nothing is cut off at the edges.
 */
#include "platform/draw2d/text/font/coverage.h"

#include <algorithm>
#include <cmath>

#include "base/numbers/rounding.h"

namespace platform::draw2d {
namespace {

constexpr double kWidestBlur = 128;  // pixels
constexpr double kSolid = 16;        // strength from which an outline has a hard edge
constexpr int kBigGlyph = 96;        // pixels

// Dots per pixel: hard edges need more of them to be smooth.
int FinenessFor(const Coverage& glyph, std::span<const Halo> halos) {
  const bool solid = std::any_of(halos.begin(), halos.end(),
                                 [](const Halo& halo) { return halo.strength > kSolid; });
  // The grid of 4 has four times the dots of the other, so large glyphs stay with 2.
  return solid && std::max(glyph.width, glyph.height) <= kBigGlyph ? 4 : 2;
}

// Coverage on a finer grid, as real numbers, with its place in dots.
struct Field {
  Field(int left, int top, int width, int height)
      : left(left), top(top), width(width), height(height), dots(std::size_t(width) * height) {}

  float* row(int y) { return &dots[std::size_t(y) * width]; }
  const float* row(int y) const { return &dots[std::size_t(y) * width]; }

  int left, top, width, height;
  std::vector<float> dots;
};

Field Magnify(const Coverage& glyph, int fine) {
  // One empty pixel around the glyph. A dot lies between the centres of two pixels.
  const int width = glyph.width + 2, height = glyph.height + 2;
  // Finds the two pixel centres around a dot and the weight of the second. At fine 2, dot 0 gives
  // at = 0.75, so pixel -1 and share 0.75; dot 1 gives 1.25, so pixel 0 and share 0.25.
  const auto between = [fine](int dot, int& pixel) {
    const float at = (static_cast<float>(dot) + 0.5f) / static_cast<float>(fine) + 0.5f;
    pixel = static_cast<int>(at) - 1;
    return at - static_cast<float>(pixel + 1);
  };
  Field wide(0, 0, width * fine, height + 2);
  // Pixel -1 is at index 0 and the glyph begins at 2. The zeros at both ends are never written, so
  // one line serves all rows.
  std::vector<float> line(std::size_t(width) + 2);
  for (int y = 0; y < glyph.height; ++y) {
    for (int x = 0; x < glyph.width; ++x) {
      line[std::size_t(x) + 2] = glyph.pixels[std::size_t(y) * glyph.width + x] / 255.f;
    }
    float* to = wide.row(y + 2);
    for (int dot = 0, pixel = 0; dot < wide.width; ++dot) {
      const float share = between(dot, pixel);
      to[dot] = line[std::size_t(pixel) + 1] * (1 - share) + line[std::size_t(pixel) + 2] * share;
    }
  }
  Field field((glyph.left - 1) * fine, (glyph.top - 1) * fine, wide.width, height * fine);
  for (int dot = 0, pixel = 0; dot < field.height; ++dot) {
    const float share = between(dot, pixel);
    const float *upper = wide.row(pixel + 1), *lower = wide.row(pixel + 2);
    float* to = field.row(dot);
    for (int x = 0; x < field.width; ++x) to[x] = upper[x] * (1 - share) + lower[x] * share;
  }
  return field;
}

// A box of any width: some dots count whole, the two at its ends in part.
struct Box {
  // The centre dot counts whole and the rest is split between both sides: an extent of 4 gives
  // whole 1, edge 0.5, share 1/4 and reach 2. An extent up to 1 gives reach 0, and the blurs then
  // return the field as it is. The members must keep their order, as later ones are made of
  // earlier ones.
  explicit Box(double extent)
      : whole(static_cast<int>(std::max(0.0, (extent - 1) / 2))),
        edge(static_cast<float>(std::max(0.0, (extent - 1) / 2) - whole)),
        share(1 / (1 + 2 * (static_cast<float>(whole) + edge))),
        reach(whole + (edge > 0 ? 1 : 0)) {}
  int whole;
  float edge, share;
  int reach;
};

Field BlurAcross(const Field& field, const Box& box) {
  if (box.reach == 0) return field;
  Field blurred(field.left - box.reach, field.top, field.width + 2 * box.reach, field.height);
  // Room for the farthest reads: the first dot looks reach + whole + 1 to the left of the row, the
  // last as far to the right.
  const int margin = box.reach + box.whole + 1;
  std::vector<float> padded(std::size_t(field.width) + 2 * margin);
  for (int y = 0; y < field.height; ++y) {
    std::copy_n(field.row(y), field.width, padded.begin() + margin);
    const float* middle = &padded[std::size_t(margin - box.reach)];
    float* to = blurred.row(y);
    double sum = 0;  // of the dots that count whole; exact, for a great strength shows any rest
    // One dot short of the full window, as the loop adds the entering dot before it writes and
    // takes the leaving one off afterwards.
    for (int i = -box.whole; i < box.whole; ++i) sum += middle[i];
    for (int x = 0; x < blurred.width; ++x, ++middle) {
      sum += middle[box.whole];
      to[x] =
          (static_cast<float>(sum) + box.edge * (middle[-box.whole - 1] + middle[box.whole + 1])) *
          box.share;
      sum -= middle[-box.whole];
    }
  }
  return blurred;
}

Field BlurDown(const Field& field, const Box& box) {
  if (box.reach == 0) return field;
  Field blurred(field.left, field.top - box.reach, field.width, field.height + 2 * box.reach);
  const std::vector<float> nothing(std::size_t(field.width));
  const auto line = [&](int y) {
    return y >= 0 && y < field.height ? field.row(y) : nothing.data();
  };
  // A running sum for each column. It may start at zero because the first window reaches no
  // further than row 0, which then enters in the usual way.
  std::vector<double> sum(std::size_t(field.width));
  for (int y = 0; y < blurred.height; ++y) {
    const int at = y - box.reach;
    const float *enters = line(at + box.whole), *leaves = line(at - box.whole);
    const float *before = line(at - box.whole - 1), *after = line(at + box.whole + 1);
    float* to = blurred.row(y);
    for (int x = 0; x < field.width; ++x) {
      sum[x] += enters[x];
      to[x] = (static_cast<float>(sum[x]) + box.edge * (before[x] + after[x])) * box.share;
      sum[x] -= leaves[x];
    }
  }
  return blurred;
}

// Back to pixels: the average of the dots in each.
Coverage Reduce(const Field& field, int fine) {
  // Rounds down below zero too, where int division would not: at fine 2, dots from -3 to 5 become
  // pixels -2 to 3, with one dot skipped at the left.
  const auto down = [&](int dots) { return base::FloorInt(double(dots) / fine); };
  Coverage coverage{down(field.left), down(field.top)};
  coverage.width = down(field.left + field.width + fine - 1) - coverage.left;
  coverage.height = down(field.top + field.height + fine - 1) - coverage.top;
  const std::size_t width = std::size_t(coverage.width);
  std::vector<float> sums(width * coverage.height);
  const int skipped = field.left - coverage.left * fine;
  for (int y = 0; y < field.height; ++y) {
    float* to = &sums[std::size_t((field.top + y) - coverage.top * fine) / fine * width];
    const float* from = field.row(y);
    for (int x = 0; x < field.width; ++x) to[(x + skipped) / fine] += from[x];
  }
  coverage.pixels.resize(sums.size());
  // A pixel full of dots at 1 sums to fine * fine and so becomes 255.
  const float share = 255.f / static_cast<float>(fine * fine);
  std::transform(sums.begin(), sums.end(), coverage.pixels.begin(),
                 [&](float sum) { return static_cast<std::uint8_t>(sum * share + 0.5f); });
  return coverage;
}

// `above` on top of `below`.
Field Unite(const Field& above, const Field& below, float alpha) {
  const int left = std::min(above.left, below.left), top = std::min(above.top, below.top);
  Field all(left, top, std::max(above.left + above.width, below.left + below.width) - left,
            std::max(above.top + above.height, below.top + below.height) - top);
  const auto lay = [&](const Field& field, float share) {
    for (int y = 0; y < field.height; ++y) {
      const float* from = field.row(y);
      float* to = all.row(field.top - top + y) + (field.left - left);
      // An upper dot of 0.5 over a lower one of 1 at alpha 0.6 gives 0.5 + 0.6 * 0.5 = 0.8.
      for (int x = 0; x < field.width; ++x) to[x] = from[x] * share + to[x] * (1 - from[x] * share);
    }
  };
  lay(below, alpha);
  lay(above, 1);
  return all;
}

}  // namespace

std::vector<Coverage> PaintHalos(const Coverage& glyph, std::span<const Halo> halos) {
  const int fine = FinenessFor(glyph, halos);
  const auto box = [&](double pixels) { return Box(std::clamp(pixels, 0.0, kWidestBlur) * fine); };
  std::vector<Coverage> painted;
  Field source = Magnify(glyph, fine);
  for (const Halo& halo : halos) {
    const Box across = box(halo.blurX), down = box(halo.blurY);
    Field field = source;
    for (int i = 0; i < halo.times; ++i) field = BlurDown(BlurAcross(field, across), down);
    const auto strength = static_cast<float>(halo.strength);
    for (float& dot : field.dots) dot = std::min(1.f, dot * strength);
    // Moves by whole dots: at fine 2, an x of 0.3 becomes one dot, half a pixel.
    field.left += base::RoundInt(halo.x * fine);
    field.top += base::RoundInt(halo.y * fine);
    painted.push_back(Reduce(field, fine));
    // Nothing follows the last halo, so its union is spared. Alpha counts only here; the painted
    // coverage is without it.
    if (&halo != &halos.back()) source = Unite(source, field, static_cast<float>(halo.alpha));
  }
  return painted;
}

}  // namespace platform::draw2d
