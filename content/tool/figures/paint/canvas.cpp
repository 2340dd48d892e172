#include "content/tool/figures/paint/canvas.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/constants.hpp>

#include "content/tool/write_file.h"
#include "platform/draw2d/texture/picture.h"

namespace content::figures {

Color ParseColor(const std::string& hex) {
  const auto value = std::stoul(hex, nullptr, 16);
  return Color((value >> 16) & 255, (value >> 8) & 255, value & 255) / 255.f;
}

void Canvas::Save(const std::string& path) const {
  platform::draw2d::Bitmap bitmap(width_, height_, 0xFF000000);
  std::uint8_t* out = bitmap.WritePixels();
  for (const Color& color : pixels_) {
    for (int i = 0; i < 3; ++i) {
      *out++ = static_cast<std::uint8_t>(std::lround(std::clamp(color[i], 0.f, 1.f) * 255));
    }
    ++out;
  }
  WriteFile(path, platform::draw2d::EncodePng(bitmap)->span());
}

void Canvas::Fill(Rect area, Color color) {
  for (int y = area.y; y < area.y + area.height; ++y)
    std::fill_n(&At(area.x, y), area.width, color);
}

// Each pixel row is cut into four lines; along a line the covered share is exact.
void Canvas::Polygon(const std::vector<glm::vec2>& outline, Color color, Rect clip) {
  constexpr int kLines = 4;
  std::vector<float> cover(width_), cuts;
  for (int y = clip.y; y < clip.y + clip.height; ++y) {
    std::fill(cover.begin(), cover.end(), 0.f);
    for (int line = 0; line < kLines; ++line) {
      const float at = y + (line + 0.5f) / kLines;
      cuts.clear();
      for (size_t i = 0; i < outline.size(); ++i) {
        const auto a = outline[i], b = outline[(i + 1) % outline.size()];
        if ((a.y <= at) != (b.y <= at))
          cuts.push_back(a.x + (b.x - a.x) * (at - a.y) / (b.y - a.y));
      }
      std::sort(cuts.begin(), cuts.end());
      for (size_t i = 0; i + 1 < cuts.size(); i += 2) {
        const float from = std::max<float>(cuts[i], clip.x),
                    to = std::min<float>(cuts[i + 1], clip.x + clip.width);
        for (int x = static_cast<int>(from); x < to; ++x)
          cover[x] += std::max(0.f, std::min(to, x + 1.f) - std::max(from, float(x))) / kLines;
      }
    }
    for (int x = clip.x; x < clip.x + clip.width; ++x)
      if (cover[x] > 0) At(x, y) = glm::mix(At(x, y), color, std::min(cover[x], 1.f));
  }
}

std::vector<glm::vec2> Smooth(const std::vector<glm::vec2>& points, bool closed) {
  constexpr int kSteps = 10;
  const int count = static_cast<int>(points.size());
  const auto at = [&](int i) {
    return points[closed ? (i + count) % count : std::clamp(i, 0, count - 1)];
  };
  std::vector<glm::vec2> curve;
  for (int i = 0; i < (closed ? count : count - 1); ++i) {
    const auto a = at(i), b = at(i + 1), fromA = (b - at(i - 1)) * 0.5f,
               toB = (at(i + 2) - a) * 0.5f;
    for (int step = 0; step < kSteps; ++step) {
      const float t = float(step) / kSteps, t2 = t * t, t3 = t2 * t;
      curve.push_back(a * (2 * t3 - 3 * t2 + 1) + fromA * (t3 - 2 * t2 + t) +
                      b * (3 * t2 - 2 * t3) + toB * (t3 - t2));
    }
  }
  if (!closed) curve.push_back(points.back());
  return curve;
}

std::vector<glm::vec2> Stroke(const std::vector<glm::vec2>& curve, float start, float middle,
                              float end) {
  std::vector<glm::vec2> left, right;
  for (size_t i = 0; i < curve.size(); ++i) {
    const auto along = curve[std::min(i + 1, curve.size() - 1)] - curve[i ? i - 1 : 0];
    const auto across = glm::vec2(-along.y, along.x) / std::max(0.001f, glm::length(along));
    const float t = float(i) / (curve.size() - 1);
    const float bow = std::sin(t * glm::pi<float>());
    const float half = (glm::mix(start, end, t) * (1 - bow) + middle * bow) / 2;
    left.push_back(curve[i] + across * half);
    right.push_back(curve[i] - across * half);
  }
  left.insert(left.end(), right.rbegin(), right.rend());
  return left;
}

}  // namespace content::figures
