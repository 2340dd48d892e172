/*
 * Works out how one particle looks at a given time from the layer's fixed records alone, so
 * nothing is carried over from frame to frame. PoseOf asks Moment for the particle's age and share
 * of life, resets the pose and lets a Reckoning visit the nodes in their order, each changing the
 * same pose. That order matters for turns and for parts of the picture. LifeOf counts lives with
 * the same period as Moment, which lets a caller notice a rebirth.
 */
#include "platform/draw3d/particles/particle_layer.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>

namespace platform::draw3d {

using namespace particles;

namespace {

constexpr float kTurn = 2 * std::numbers::pi_v<float>;

// In whole turns, not radians: 1 second into a cycle of 4 with phase 90 gives 0.25 + 0.25 = 0.5.
float Wave(float t, float cycle, float phase) {
  return (cycle == 0 ? 0 : t / cycle) + phase / 360;
}
// Rounds down, so a negative wave also lands within one turn: -0.25 gives 0.75.
float Fract(float value) { return value - std::floor(value); }

// One particle at one moment.
struct Reckoning {
  ParticleLayer::Pose& pose;
  int i;             // the particle
  float t, f;        // its age in seconds, and as a share of its life
  float duration;    // 0: it has no end

  void operator()(const Position& node) { pose.offset += Vec3(node.place[i]); }
  // Here and below, motion is the rate at which offset changes, so both must be changed together.
  void operator()(const Velocity& node) {
    pose.offset += Vec3(node.velocity[i]) * t;
    pose.motion += Vec3(node.velocity[i]);
  }
  void operator()(const Acceleration& node) {
    pose.offset += Vec3(node.acceleration[i]) * (0.5f * t * t);
    pose.motion += Vec3(node.acceleration[i]) * t;
  }
  void operator()(const BezierCurve& node) {
    const Vec3 control(node.control[i]), end(node.end[i]);
    // The curve starts at zero, so its first term drops out. At f = 0.5 it is half of control plus
    // a quarter of end.
    pose.offset += 2 * f * (1 - f) * control + f * f * end;
    // The slope is by share of life; dividing by the duration makes it per second.
    if (duration > 0) pose.motion += ((2 - 4 * f) * control + 2 * f * end) / duration;
  }
  void operator()(const Orbit& node) {
    const Vec4& orbit = node.orbit[i];
    const float angle =
        kTurn * (node.usesCycle ? Wave(t, orbit.y, orbit.z) : f + orbit.z / 360);
    const float x = std::cos(angle), y = std::sin(angle);
    pose.offset += TransformDirection(node.plane, Vec3(x, y, 0) * orbit.x);
    const float cycle = node.usesCycle ? orbit.y : duration;
    // Without a cycle the particle keeps its place on the circle but has no motion, and nothing is
    // divided by 0.
    if (cycle == 0) return;
    pose.motion += TransformDirection(node.plane, Vec3(-y, x, 0) * (orbit.x * kTurn / cycle));
  }
  void operator()(const Oscillator& node) {
    const Vec4& way = node.way[i];
    if (way.w == 0) return;
    pose.offset += Vec3(way) * std::sin(kTurn * t / way.w);
    pose.motion += Vec3(way) * (std::cos(kTurn * t / way.w) * kTurn / way.w);
  }

  void operator()(const Scale& node) {
    const Vec4& s = node.scale[i];
    // Swings about the middle: with least 1 and most 3 it is 2 at wave 0 and 3 a quarter turn on.
    pose.scale *= node.usesCycle ? (s.x + s.y) / 2 +
                                       (s.y - s.x) / 2 * std::sin(kTurn * Wave(t, s.z, s.w))
                                 : s.x + (s.y - s.x) * f;
  }
  void operator()(const SegmentedScale& node) {
    const auto [from, to, share] = Between(node.points, [](const Vec4& point) { return point.w; });
    pose.scale *= glm::mix(Vec3(node.points[from]), Vec3(node.points[to]), share);
  }
  void operator()(const RotationalVelocity& node) {
    const Vec4& axis = node.axis[i];
    const float length = glm::length(Vec3(axis));
    if (axis.w == 0 || length == 0) return;
    // Multiplied from the left, so this turn comes after those of earlier nodes.
    pose.turn = glm::angleAxis(kTurn * t / axis.w, Vec3(axis) / length) * pose.turn;
  }
  void operator()(const RotateToHeading&) { pose.heads = true; }
  // Points into the layer's own nodes, so the pose must not outlive the layer.
  void operator()(const Billboard& node) { pose.billboard = &node; }
  void operator()(const Follow&) {}

  void operator()(const InitialColor& node) { Add({node.factor[i], node.offset[i]}); }
  void operator()(const Color& node) {
    // The cosine begins at the start colour, reaches the end colour after half a cycle and comes
    // back.
    const float share =
        node.usesCycle ? 0.5f - 0.5f * std::cos(kTurn * Wave(t, node.cycle, node.phase)) : f;
    Add({glm::mix(node.start.factor[i], node.end.factor[i], share),
         glm::mix(node.start.offset[i], node.end.offset[i], share)});
  }
  void operator()(const SegmentedColor& node) {
    const auto [from, to, share] = Between(node.points, [](const auto& point) { return point.life; });
    const Tint &a = node.points[from].tint, &b = node.points[to].tint;
    Add({glm::mix(a.factor, b.factor, share), glm::mix(a.offset, b.offset, share)});
  }

  void operator()(const SpriteSheet& node) {
    const int cells = node.columns * node.rows;
    const int count = node.total > 0 ? std::min(node.total, cells) : cells;
    const Vec4& cycle = node.cycle[i];
    const float share = node.usesCycle ? Fract(Wave(t, cycle.x, cycle.y)) : f;
    // With 4 columns, 2 rows and a share of 0.7, 8 * 0.7 = 5.6 gives cell 5: column 1, row 1,
    // starting at (0.25, 0.5). A share of 1 would give cell 8, hence the limit.
    const int cell = std::min(static_cast<int>(float(count) * share), count - 1);
    const Vec2 size(1 / float(node.columns), 1 / float(node.rows));
    Narrow({float(cell % node.columns) * size.x, float(cell / node.columns) * size.y, size.x, size.y});
  }
  void operator()(const Scroll& node) {
    const float cycle = node.cycle[i].x;
    const float way = node.withLife ? f
                      : cycle == 0  ? 0
                      : node.swings ? std::sin(kTurn * t / cycle)
                                    : Fract(t / cycle);
    Vec4 part(0, 0, 1, 1);
    part[node.alongV ? 1 : 0] = way;
    part[node.alongV ? 3 : 2] = node.scale[i].x;
    Narrow(part);
  }
  void operator()(const Sheet&) {}  // the layer does it last

 private:
  // Between which points of a row this moment lies.
  template <class Points, class Life>
  std::tuple<std::size_t, std::size_t, float> Between(const Points& points, Life life) const {
    // There must be at least one point, sorted by life. With points at 0.2 and 0.6, f = 0.3 gives
    // a share of 0.25. Before the first point that point holds, after the last the last one.
    std::size_t to = 0;
    while (to + 1 < points.size() && life(points[to]) <= f) ++to;
    const std::size_t from = to == 0 ? 0 : to - 1;
    const float length = life(points[to]) - life(points[from]);
    return {from, to, length > 0 ? std::clamp((f - life(points[from])) / length, 0.0f, 1.0f) : 0};
  }
  void Add(const Tint& tint) {
    pose.tint.factor *= tint.factor;
    pose.tint.offset += tint.offset;
  }
  void Narrow(const Vec4& part) {
    Vec4& now = pose.part;
    // The part so far is placed inside the new one: two halves (0.5, 0, 0.5, 1) give (0.75, 0,
    // 0.25, 1).
    now = {now.x * part.z + part.x, now.y * part.w + part.y, now.z * part.z, now.w * part.w};
  }
};

}  // namespace

ParticleLayer::ParticleLayer(Parts parts) : parts_(std::move(parts)) {
  // A negative count becomes 0 here and is refused below, instead of turning into a huge unsigned
  // number.
  const auto count = static_cast<std::size_t>(std::max(parts_.count, 0));
  if (count < 1 || count > kMost) throw std::logic_error("a layer has 1 to 4096 particles");
  if (parts_.shape.vertices.size() * count > Shape::kMostVertices) {
    throw std::logic_error("a layer has at most 65535 vertices");
  }
  for (const Node& node : parts_.nodes) {
    scrolls_ = scrolls_ || std::holds_alternative<Scroll>(node);
    // Of several Sheet or Follow nodes the last one counts.
    if (const auto* sheet = std::get_if<Sheet>(&node)) sheet_ = sheet->part;
    if (const auto* follow = std::get_if<Follow>(&node)) follow_ = follow;
  }
}

// Gives the age t within the current life and its share f. Start 1, duration 2, delay 1 and
// looping: at time 5.5 the age is 4.5, one period of 3 is over, so t = 1.5 and f = 0.75.
bool ParticleLayer::Moment(int particle, float time, float& t, float& f) const {
  const Times& times = parts_.times;
  t = time - times.start[particle].x;
  f = 0;
  if (t < 0) return false;
  if (!times.usesDuration) return true;
  const float duration = times.duration[particle].x;
  if (!(duration > 0)) return false;
  if (times.usesLooping) {
    const float whole = duration + std::max(times.delay[particle].x, 0.0f);
    // Limited before the cast, since a float beyond the range of int has no defined result.
    const auto lives = static_cast<int>(std::min(t / whole, 1e9f));
    t = std::max(t - whole * float(lives), 0.0f);
  }
  f = t / duration;
  // False during the delay between two lives, when t has passed the duration.
  return t <= duration;
}

// With a start of 1 and a period of 3, time 5.5 lies in life 1, the second. Without looping it
// stays 0 from the start on.
int ParticleLayer::LifeOf(int particle, float time) const {
  const Times& times = parts_.times;
  const float t = time - times.start[particle].x;
  if (t < 0) return -1;
  const float whole = times.duration[particle].x + std::max(times.delay[particle].x, 0.0f);
  return times.usesDuration && times.usesLooping && whole > 0 ? static_cast<int>(t / whole) : 0;
}

bool ParticleLayer::PoseOf(int particle, float time, Pose& pose) const {
  float t, f;
  if (!Moment(particle, time, t, f)) return false;
  // Reset only here, so the caller's pose is untouched when the particle is not alive.
  pose = {};
  if (!parts_.cells.empty()) pose.part = parts_.cells[static_cast<std::size_t>(particle)];
  const float duration = parts_.times.usesDuration ? parts_.times.duration[particle].x : 0;
  Reckoning reckoning{pose, particle, t, f, duration};
  for (const Node& node : parts_.nodes) std::visit(reckoning, node);
  // A particle with no opacity left counts as hidden, though its pose is filled in.
  return pose.tint.factor.a + pose.tint.offset.a > 0;
}

}  // namespace platform::draw3d
