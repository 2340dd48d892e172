#include "content/tool/figures/paint/outline.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/constants.hpp>
#include <numeric>

namespace content::figures {

namespace {

float Cross(glm::vec2 a, glm::vec2 b) { return a.x * b.y - a.y * b.x; }

bool Inside(glm::vec2 a, glm::vec2 b, glm::vec2 c, glm::vec2 p) {
  return Cross(b - a, p - a) >= 0 && Cross(c - b, p - b) >= 0 && Cross(a - c, p - c) >= 0;
}

}  // namespace

Outline Rectangle(glm::vec2 lowerMiddle, glm::vec2 size) {
  const float left = lowerMiddle.x - size.x / 2, right = lowerMiddle.x + size.x / 2;
  return {{left, lowerMiddle.y},
          {right, lowerMiddle.y},
          {right, lowerMiddle.y + size.y},
          {left, lowerMiddle.y + size.y}};
}

Outline Oval(glm::vec2 middle, glm::vec2 halfSize, int corners) {
  Outline oval;
  for (int i = 0; i < corners; ++i) {
    const float angle = glm::two_pi<float>() * i / corners;
    oval.push_back(middle + halfSize * glm::vec2(std::cos(angle), std::sin(angle)));
  }
  return oval;
}

float Area(const Outline& outline) {
  float area = 0;
  for (size_t i = 0; i < outline.size(); ++i)
    area += Cross(outline[i], outline[(i + 1) % outline.size()]) / 2;
  return area;
}

Outline Grown(const Outline& outline, float distance) {
  constexpr float kLongest = 2.5f;  // a sharp corner moves no further than this many distances
  const size_t count = outline.size();
  const float side = Area(outline) > 0 ? 1 : -1;
  Outline grown;
  for (size_t i = 0; i < count; ++i) {
    const auto before =
        glm::normalize(outline[i] - outline[(i + count - 1) % count] + glm::vec2(1e-5f, 0));
    const auto after = glm::normalize(outline[(i + 1) % count] - outline[i] + glm::vec2(1e-5f, 0));
    const auto out =
        glm::vec2(before.y + after.y, -before.x - after.x) * side;  // the sum of both normals
    grown.push_back(outline[i] + out * (distance * std::min(2 / std::max(0.01f, glm::dot(out, out)),
                                                            kLongest / 2)));
  }
  return grown;
}

// Cuts off one corner after another.
std::vector<int> Triangles(const Outline& outline) {
  std::vector<int> left(outline.size()), triangles;
  std::iota(left.begin(), left.end(), 0);
  if (Area(outline) < 0) std::reverse(left.begin(), left.end());
  size_t at = 0, missed = 0;
  while (left.size() > 2 && missed < left.size()) {
    const size_t count = left.size();
    const int a = left[at % count], b = left[(at + 1) % count], c = left[(at + 2) % count];
    const auto blocks = [&](int i) {
      return i != a && i != b && i != c && Inside(outline[a], outline[b], outline[c], outline[i]);
    };
    if (Cross(outline[b] - outline[a], outline[c] - outline[b]) < 0 ||
        std::any_of(left.begin(), left.end(), blocks)) {
      ++at;
      ++missed;
      continue;
    }
    triangles.insert(triangles.end(), {a, b, c});
    left.erase(left.begin() + (at + 1) % count);
    missed = 0;
  }
  return triangles;
}

}  // namespace content::figures
