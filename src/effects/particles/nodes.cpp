#include "effects/particles/nodes.h"

#include <algorithm>

#include "base/events/error.h"

namespace effects {

using base::Value;
using Family = Values::Family;
namespace particles = platform::draw3d::particles;
using ParticleNode = particles::Node;

namespace {

// A phase that is not in use is 0: w or z of the four numbers.
Spread WithoutPhase(const Spread& values, int part, const Value& data) {
  if (data["usesPhase"].toBool()) return values;
  std::vector<Vec4> all;
  for (std::size_t i = 0; i < values.size(); ++i) {
    all.push_back(values[static_cast<int>(i)]);
    all.back()[part] = 0;
  }
  return Spread(std::move(all));
}

ParticleNode Orbit(const Value& data, Values& values) {
  const Spread eulers = values.ReadAs("vectorConst", data["eulers"]);
  return particles::Orbit{
      .orbit = WithoutPhase(values.Read(Family::Four, data["orbit"]), 2, data),
      .plane = glm::mat4_cast(platform::draw3d::TurnOf(Vec3(eulers[0]))),
      .usesCycle = data["usesCycle"].toBool()};
}

ParticleNode Color(const Value& data, Values& values) {
  particles::Color color{.start = values.ReadColor(data["startColor"]),
                         .end = values.ReadColor(data["endColor"]),
                         .usesCycle = data["usesCycle"].toBool()};
  // The beginning says whether factors and offsets change at all; an end without its own has 0.
  const Value &start = data["startColor"]["data"], &end = data["endColor"]["data"];
  if (end["redMultiplierValue"].isNothing()) color.end.factor = Vec4(0);
  if (start["redMultiplierValue"].isNothing()) color.end.factor = Vec4(1);
  if (start["redOffsetValue"].isNothing()) color.end.offset = Vec4(0);
  if (!color.usesCycle) return color;
  color.cycle = Values::NumberOf(data["cycleDuration"]);
  if (data["usesPhase"].toBool()) color.phase = Values::NumberOf(data["cyclePhase"]);
  return color;
}

// ---- Rows of points: the beginning of a life, what lies between, and its end.

template <class Point, class Read, class Life>
std::vector<Point> PointsOf(const Value& data, const char* what, Read read, Life life) {
  const std::string name = what, title = char(std::toupper(name[0])) + name.substr(1);
  std::vector<Point> points;
  for (const Value& point : data["segmentPoints"].items()) {
    points.push_back(read(point[name], static_cast<float>(point["life"].toNumber())));
  }
  std::stable_sort(points.begin(), points.end(),
                   [&](const Point& a, const Point& b) { return life(a) < life(b); });
  points.insert(points.begin(), read(data["start" + title], 0));
  points.push_back(read(data["end" + title], 1));
  return points;
}

ParticleNode SegmentedColor(const Value& data, Values&) {
  using Point = particles::SegmentedColor::Point;
  const bool usesFactor = data["usesMultiplier"].toBool(), usesOffset = data["usesOffset"].toBool();
  const auto read = [&](const Value& record, float life) {
    const Value& color = record["data"];
    Point point{.life = life};
    const char* const kFactors[] = {"mr", "mg", "mb", "ma"};
    const char* const kOffsets[] = {"or", "og", "ob", "oa"};
    for (int i = 0; i < 4; ++i) {
      if (usesFactor) point.tint.factor[i] = float(color[kFactors[i]].numberOr(1));
      if (usesOffset) point.tint.offset[i] = float(color[kOffsets[i]].numberOr(0)) / 255;
    }
    return point;
  };
  return particles::SegmentedColor{
      PointsOf<Point>(data, "color", read, [](const Point& point) { return point.life; })};
}

ParticleNode SegmentedScale(const Value& data, Values&) {
  const auto read = [](const Value& record, float life) {
    const Value& scale = record["data"];
    return Vec4(float(scale["x"].numberOr(0)), float(scale["y"].numberOr(0)),
                float(scale["z"].numberOr(0)), life);
  };
  return particles::SegmentedScale{
      PointsOf<Vec4>(data, "scale", read, [](const Vec4& point) { return point.w; })};
}

ParticleNode SpriteSheet(const Value& data, Values& values) {
  particles::SpriteSheet sheet{.columns = std::max(data["numColumns"].toInt(), 1),
                               .rows = std::max(data["numRows"].toInt(), 1),
                               .total = std::max(data["total"].toInt(), 0),
                               .usesCycle = data["usesCycle"].toBool()};
  if (data["scale"].isNothing()) return sheet;
  sheet.cycle = WithoutPhase(values.Read(Family::Four, data["scale"]), 1, data);
  return sheet;
}

ParticleNode Scroll(const Value& data, Values& values) {
  const std::string axis = data["axis"].textOr("");
  particles::Scroll scroll{.alongV = axis == "y" || axis == "v",
                           .swings = data["formula"].toInt() == 1,
                           .withLife = data["needSpecial"].toBool()};
  if (!data["cycle"].isNothing()) scroll.cycle = values.Read(Family::Scalar, data["cycle"]);
  if (!data["scale"].isNothing()) scroll.scale = values.Read(Family::Scalar, data["scale"]);
  return scroll;
}

struct Kind {
  std::string_view id;
  ParticleNode (*read)(const Value& data, Values& values);
};
constexpr Kind kKinds[] = {
    {"position",
     [](const Value& data, Values& values) -> ParticleNode {
       return particles::Position{values.Read(Family::Vector, data["position"])};
     }},
    {"velocity",
     [](const Value& data, Values& values) -> ParticleNode {
       return particles::Velocity{values.Read(Family::Vector, data["velocity"])};
     }},
    {"acceleration",
     [](const Value& data, Values& values) -> ParticleNode {
       return particles::Acceleration{values.Read(Family::Vector, data["acceleration"])};
     }},
    {"bezierCurve",
     [](const Value& data, Values& values) -> ParticleNode {
       return particles::BezierCurve{values.Read(Family::Vector, data["control"]),
                                     values.Read(Family::Vector, data["end"])};
     }},
    {"orbit", Orbit},
    {"oscillator",
     [](const Value& data, Values& values) -> ParticleNode {
       return particles::Oscillator{values.ReadAs("vector4VectorScalar", data["oscillator"])};
     }},
    {"scale",
     [](const Value& data, Values& values) -> ParticleNode {
       return particles::Scale{WithoutPhase(values.Read(Family::Four, data["scale"]), 3, data),
                               data["usesCycle"].toBool()};
     }},
    {"segmentedScale", SegmentedScale},
    {"rotationalVelocity",
     [](const Value& data, Values& values) -> ParticleNode {
       return particles::RotationalVelocity{values.ReadAs("vector4VectorScalar", data["rotation"])};
     }},
    {"rotateToHeading",
     [](const Value&, Values&) -> ParticleNode { return particles::RotateToHeading{}; }},
    {"billboard",
     [](const Value& data, Values&) -> ParticleNode {
       if (!data["usesAxis"].toBool()) return particles::Billboard{};
       return particles::Billboard{Vec3(float(data["axisX"].numberOr(0)),
                                        float(data["axisY"].numberOr(0)),
                                        float(data["axisZ"].numberOr(0)))};
     }},
    {"follow",
     [](const Value& data, Values&) -> ParticleNode {
       return particles::Follow{data["usesPosition"].toBool(), data["usesRotation"].toBool()};
     }},
    {"initialColor",
     [](const Value& data, Values& values) -> ParticleNode {
       return values.ReadColor(data["color"]);
     }},
    {"color", Color},
    {"segmentedColor", SegmentedColor},
    {"spriteSheet", SpriteSheet},
    {"uv", Scroll},
    {"ParticleMaterialSheetNodeSubParser",
     [](const Value& data, Values&) -> ParticleNode {
       return particles::Sheet{{float(data["xRate"].numberOr(0)), float(data["yRate"].numberOr(0)),
                                float(data["widthRate"].numberOr(1)),
                                float(data["heightRate"].numberOr(1))}};
     }},
};

}  // namespace

ParticleNode ReadNode(const Value& record, Values& values) {
  const auto kind = std::find_if(std::begin(kKinds), std::end(kKinds), [&](const Kind& one) {
    return one.id == record["id"].text();
  });
  if (kind == std::end(kKinds)) throw base::DataError("Unknown node parser");
  return kind->read(record["data"], values);
}

}  // namespace effects
