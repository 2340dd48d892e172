#include "content/tool/figures/shape/round.h"

#include <algorithm>
#include <cmath>
#include <glm/geometric.hpp>

namespace content::figures {
namespace {

constexpr float kEdge =
    0.4f;  // cosine: where a shape bends more sharply along its length, it stays

constexpr float kKnee = 3;  // rings between two joints, so that they bend in a curve

// How fast a curve passes `at`, on its way from `before` to `after`, as a step of its second part.
glm::vec3 Passing(glm::vec3 before, glm::vec3 at, glm::vec3 after) {
  const float from = std::sqrt(glm::distance(before, at)), to = std::sqrt(glm::distance(at, after));
  if (from < 1e-3f || to < 1e-3f) return after - at;
  return to * ((at - before) / from - (after - before) / (from + to)) + after - at;
}

// A step from b to c, on a smooth way from a to d.
struct Curve {
  Curve(glm::vec3 a, glm::vec3 b, glm::vec3 c, glm::vec3 d)
      : from(b), to(c), leaving(Passing(a, b, c)), arriving(-Passing(d, c, b)) {}

  glm::vec3 At(float t) const {
    const float back = 1 - t;
    return from * (back * back * (1 + 2 * t)) + to * (t * t * (1 + 2 * back)) +
           leaving * (t * back * back) - arriving * (t * t * back);
  }
  // How far it leaves the straight line.
  float bend() const { return glm::length(leaving - arriving) / 8; }

  glm::vec3 from, to, leaving, arriving;
};

// Into how many straight parts a curve falls that looks round.
float PartsOf(float bend, float visible) { return std::max(1.0f, std::sqrt(bend / visible)); }

// ---- Round the shape.

// The steps round a ring; that of a sheet has none from its last point to its first.
std::vector<Curve> StepsOf(const Ring& ring, bool sheet) {
  const int count = static_cast<int>(ring.points.size());
  const auto at = [&](int i) {
    return ring.points[sheet ? std::clamp(i, 0, count - 1) : (i + count) % count];
  };
  std::vector<Curve> steps;
  for (int i = 0; i < count - sheet; ++i) {
    steps.emplace_back(at(i - 1), at(i), at(i + 1), at(i + 2));
  }
  return steps;
}

void RoundRings(Shape& shape, float visible) {
  std::vector<std::vector<Curve>> rings;
  float bend = 0;
  for (const Ring& ring : shape.rings) {
    rings.push_back(StepsOf(ring, shape.sheet));
    for (const Curve& step : rings.back()) bend = std::max(bend, step.bend());
  }
  const auto steps = static_cast<float>(rings[0].size());
  const int sides = 2 * static_cast<int>(std::ceil(steps * PartsOf(bend, visible) / 2));
  for (size_t ring = 0; ring < rings.size(); ++ring) {
    auto& points = shape.rings[ring].points;
    points.clear();
    for (int side = 0; side < sides + shape.sheet; ++side) {
      const float at = steps * float(side) / float(sides);
      const auto step = std::min(static_cast<size_t>(at), rings[ring].size() - 1);
      points.push_back(rings[ring][step].At(at - float(step)));
    }
  }
}

// ---- Along the shape.

glm::vec3 CentreOf(const Ring& ring) {
  glm::vec3 sum{0};
  for (const auto& point : ring.points) sum += point;
  return sum / float(ring.points.size());
}

std::vector<Pull> Mixed(const std::vector<Pull>& from, const std::vector<Pull>& to, float share) {
  std::vector<Pull> pulls = from;
  for (Pull& pull : pulls) pull.weight *= 1 - share;
  for (const Pull& other : to) {
    const auto same = std::find_if(pulls.begin(), pulls.end(),
                                   [&](const Pull& pull) { return pull.joint == other.joint; });
    const float weight = other.weight * share;
    same == pulls.end() ? pulls.push_back({other.joint, weight}) : void(same->weight += weight);
  }
  std::stable_sort(pulls.begin(), pulls.end(),
                   [](const Pull& a, const Pull& b) { return a.weight > b.weight; });
  if (pulls.size() > 3) pulls.resize(3);
  return pulls;
}

// The share of a ring's movement that passes from its joints to others on the way to the next ring.
float HandedOver(const std::vector<Pull>& from, const std::vector<Pull>& to) {
  float kept = 0;
  for (const Pull& pull : from)
    for (const Pull& other : to)
      if (pull.joint == other.joint) kept += std::min(pull.weight, other.weight);
  return 1 - kept;
}

bool IsEdge(glm::vec3 before, glm::vec3 at, glm::vec3 after) {
  const glm::vec3 in = at - before, out = after - at;
  return glm::dot(in, out) <= kEdge * glm::length(in) * glm::length(out);
}

// From each point of ring `i` to the next ring. Beyond a closed end the way leads to the middle of
// the lid.
std::vector<Curve> StepsFrom(const Shape& shape, int i) {
  const auto& rings = shape.rings;
  const int last = static_cast<int>(rings.size()) - 1;
  const bool lids = !shape.open && !shape.sheet;
  std::vector<Curve> steps;
  for (size_t point = 0; point < rings[i].points.size(); ++point) {
    const glm::vec3 from = rings[i].points[point], to = rings[i + 1].points[point];
    const glm::vec3 before = i > 0 ? rings[i - 1].points[point] : lids ? CentreOf(rings[0]) : from;
    const glm::vec3 after = i + 1 < last ? rings[i + 2].points[point]
                            : lids       ? CentreOf(rings[last])
                                         : to;
    steps.emplace_back(IsEdge(before, from, to) ? from : before, from, to,
                       IsEdge(from, to, after) ? to : after);
  }
  return steps;
}

void AddRings(Shape& shape, float visible) {
  std::vector<Ring> rings;
  for (int i = 0; i + 1 < std::ssize(shape.rings); ++i) {
    const Ring &from = shape.rings[i], &to = shape.rings[i + 1];
    const auto steps = StepsFrom(shape, i);
    float bend = 0;
    for (const Curve& step : steps) bend = std::max(bend, step.bend());
    const float knee = kKnee * HandedOver(from.pulls, to.pulls);
    const int parts = static_cast<int>(std::ceil(std::max(PartsOf(bend, visible) - 0.1f, knee)));
    rings.push_back(from);
    for (int part = 1; part < parts; ++part) {
      const float share = float(part) / float(parts);
      Ring ring{{}, Mixed(from.pulls, to.pulls, share), glm::mix(from.v, to.v, share)};
      for (const Curve& step : steps) ring.points.push_back(step.At(share));
      rings.push_back(std::move(ring));
    }
  }
  rings.push_back(shape.rings.back());
  shape.rings = std::move(rings);
}

}  // namespace

void Round(Shape& shape, float visible) {
  RoundRings(shape, visible);
  AddRings(shape, visible);
}

}  // namespace content::figures
