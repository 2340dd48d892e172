/*
 * Works out the value records of a layer for its particles: numbers, vectors, colours, transforms
 * and atlas cells. A record's `id` picks an entry of kKinds, whose function gets the record's
 * `data` and a Draw, which carries the particle's index, the count and the random source.
 * Composite kinds go back through Read for their parts. The methods of Values repeat this for each
 * particle in index order, and Each folds equal results into one. All draws come from one source,
 * so an added, dropped or reordered draw changes the values after it.
 */
#include "effects/particles/values.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/events/error.h"
#include "platform/draw3d/scene/space.h"

namespace effects {

using base::DataError;
using base::Value;
using Family = Values::Family;

namespace {

// One particle of a layer.
struct Draw {
  // index runs from 0 to count - 1, so index / count begins at 0 and stays below 1.
  int index, count;
  base::Random& random;
  float Next() const { return static_cast<float>(random.next()); }
};

float Number(const Value& value) { return static_cast<float>(value.numberOr(0)); }

// Declared ahead because the functions in kKinds call Read, while Read itself searches kKinds.
Vec4 Read(Family family, const Value& record, const Draw& draw);
float Scalar(const Value& record, const Draw& draw) { return Read(Family::Scalar, record, draw).x; }

Vec3 CenterOf(const Value& data) {
  return {Number(data["centerX"]), Number(data["centerY"]), Number(data["centerZ"])};
}

// The first segment that ends beyond this particle's place in the layer gives the number.
Vec4 Curve(const Value& data, const Draw& draw) {
  enum Type { kLinear, kConstant };
  const auto anchors = data["anchorDatas"].items();
  if (anchors.empty()) throw DataError("a curve without anchors");
  // With linear anchors (0, 0), (0.5, 10), (1, 0) and four particles, the places 0, 0.25, 0.5 and
  // 0.75 give 0, 5, 10 and 5.
  const float at = float(draw.index) / float(draw.count);
  for (std::size_t i = 0; i + 1 < anchors.size(); ++i) {
    const float from = Number(anchors[i]["x"]), to = Number(anchors[i + 1]["x"]);
    const float low = Number(anchors[i]["y"]), high = Number(anchors[i + 1]["y"]);
    // A segment that ends exactly at the place is passed over, so the next one gives the number
    // there.
    if (to <= at) continue;
    const int type = anchors[i]["type"].toInt();
    if (type == kConstant) return Vec4(low);
    if (type == kLinear) return Vec4(low + (at - from) / (to - from) * (high - low));
  }
  // Reached by a single anchor, or by a place at or beyond the last one.
  return Vec4(Number(anchors.back()["y"]));
}

Vec4 Shell(const Value& data, const Draw& draw) {
  // Volume grows with the cube of the radius, so drawing evenly between the cubes and taking the
  // root keeps points from crowding at the centre. With radii 0 and 2, a draw of 0.125 gives 0.125
  // * 8 = 1, and so radius 1.
  const float inner = std::pow(Number(data["innerRadius"]), 3.0f);
  const float outer = std::pow(Number(data["outerRadius"]), 3.0f);
  const float radius = std::cbrt(draw.Next() * (outer - inner) + inner);
  const float x = draw.Next() - 0.5f, y = draw.Next() - 0.5f, z = draw.Next() - 0.5f;
  // A zero vector has no direction, and normalizing it would give NaN.
  const Vec3 way = x == 0 && y == 0 && z == 0 ? Vec3(1, 0, 0) : glm::normalize(Vec3(x, y, z));
  return {way * radius + CenterOf(data), 0};
}

Vec4 Cylinder(const Value& data, const Draw& draw) {
  const float inner = Number(data["innerRadius"]), outer = Number(data["outerRadius"]);
  // An outer radius of 0 must not be divided by; the points then lie on the axis.
  const float share = outer == 0 ? 0 : inner / outer;
  const float height = draw.Next() * Number(data["height"]);
  const float radius = outer * std::sqrt(draw.Next() * (1 - share) + share);
  const float angle = draw.Next() * 2 * std::numbers::pi_v<float>;
  Vec3 point(radius * std::cos(angle), height, radius * std::sin(angle));
  const Vec3 up(0, 1, 0), axis(Number(data["dX"]), Number(data["dY"]), Number(data["dZ"]));
  if (glm::length(axis) > 0) {
    const Vec3 way = glm::normalize(axis), about = glm::cross(up, way);
    // An axis parallel to `up` leaves no cross product to turn about, so the point stays as drawn.
    // A zero axis skips the turn altogether.
    if (glm::length(about) > 1e-6f) {
      // Rounding can carry the product slightly past 1, where acos gives NaN.
      const float lean = std::acos(std::clamp(glm::dot(up, way), -1.0f, 1.0f));
      const float side = glm::dot(up, way) > 0 ? 1 : -1;
      point = platform::draw3d::Turn(glm::angleAxis(side * lean, glm::normalize(about)), point);
    }
  }
  return {point + CenterOf(data), 0};
}

struct Kind {
  std::string_view id;
  Family family;
  Vec4 (*draw)(const Value& data, const Draw& draw);
};
// Functions and lambdas without captures share one pointer type here. Scalars fill all four
// components, of which Scalar() takes x; vectors leave w at 0.
constexpr Kind kKinds[] = {
    {"scalarConst", Family::Scalar,
     [](const Value& data, const Draw&) { return Vec4(Number(data["value"])); }},
    {"scalarRandom", Family::Scalar,
     [](const Value& data, const Draw& draw) {
       const float min = Number(data["min"]), max = Number(data["max"]);
       return Vec4(min + draw.Next() * (max - min));
     }},
    {"scalarCurve", Family::Scalar, Curve},
    {"vectorConst", Family::Vector,
     [](const Value& data, const Draw&) {
       return Vec4(Number(data["x"]), Number(data["y"]), Number(data["z"]), 0);
     }},
    {"vectorComposite", Family::Vector,
     [](const Value& data, const Draw& draw) {
       // All three are drawn even when only x is used, so isometric or not, the random source
       // moves on equally. Separate variables also fix the order of the draws, which function
       // arguments would not.
       const float x = Scalar(data["x"], draw), y = Scalar(data["y"], draw),
                   z = Scalar(data["z"], draw);
       return data["isometric"].toBool() ? Vec4(x, x, x, 0) : Vec4(x, y, z, 0);
     }},
    {"sphereShell", Family::Vector, Shell},
    {"cylinderVolume", Family::Vector, Cylinder},
    {"vector4Scalars", Family::Four,
     [](const Value& data, const Draw& draw) {
       Vec4 all(0);
       const char* const kParts[] = {"x", "y", "z", "w"};
       for (int i = 0; i < 4; ++i) {
         // A part that is missing stays 0 and draws nothing; passed to Scalar, it would throw.
         if (const Value& part = data[kParts[i]]; !part.isNothing()) all[i] = Scalar(part, draw);
       }
       return all;
     }},
    {"vector4VectorScalar", Family::Four,
     [](const Value& data, const Draw& draw) {
       return Vec4(Vec3(Read(Family::Vector, data["x"], draw)), Scalar(data["w"], draw));
     }},
};

const Kind* Find(std::string_view id) {
  const auto found = std::find_if(std::begin(kKinds), std::end(kKinds),
                                  [&](const Kind& kind) { return kind.id == id; });
  return found == std::end(kKinds) ? nullptr : found;
}

Vec4 Read(Family family, const Value& record, const Draw& draw) {
  const Kind* kind = Find(record["id"].textOr(""));
  // The family is checked because all kinds return a Vec4: without it, a scalarConst of 5 asked
  // for as a vector would pass as (5, 5, 5).
  if (!kind || kind->family != family) throw DataError("Unknown value");
  return kind->draw(record["data"], draw);
}

}  // namespace

// Equal values are kept once.
template <class Draw>
Spread Values::Each(Draw draw) {
  std::vector<Vec4> values;
  // The template parameter hides the struct of the same name, hence effects::Draw. There must be
  // at least one particle, as the first value is what the others are compared with.
  for (int i = 0; i < count_; ++i) values.push_back(draw(effects::Draw{i, count_, random_}));
  const bool isOne = std::all_of(values.begin(), values.end(),
                                 [&](const Vec4& value) { return value == values[0]; });
  return isOne ? Spread(values[0]) : Spread(std::move(values));
}

Spread Values::Read(Family family, const Value& record) {
  return Each([&](const auto& draw) { return effects::Read(family, record, draw); });
}

Spread Values::ReadAs(std::string_view id, const Value& record) {
  if (record.isNothing()) return {};
  // The caller names the kind, and the record's own id is not looked at. `id` must be one of
  // kKinds, since the result of Find is used unchecked.
  const Kind& kind = *Find(id);
  return Each([&](const auto& draw) { return kind.draw(record["data"], draw); });
}

InitialColor Values::ReadColor(const Value& record) {
  const Value& data = record["data"];
  const auto read = [&](const char* kind, Vec4 missing, float unit) {
    const char* const kParts[] = {"red", "green", "blue", "alpha"};
    const auto part = [&](int i) -> const Value& {
      return data[std::string(kParts[i]) + kind + "Value"];
    };
    // Red decides for all four: without "redOffsetValue" the whole offset takes its default, and
    // with it the other three must be there too, or Scalar throws.
    if (part(0).isNothing()) return Spread(missing);
    return Each([&](const auto& draw) {
      Vec4 all;
      for (int i = 0; i < 4; ++i) all[i] = Scalar(part(i), draw) * unit;
      return all;
    });
  };
  // Offsets are written in steps of 255, so 51 becomes 0.2. The braces fix the order: multipliers
  // are drawn before offsets.
  return {read("Multiplier", Vec4(1), 1), read("Offset", Vec4(0), 1 / 255.0f)};
}

std::vector<Mat4> Values::ReadTransforms(const Value& record) {
  if (record["id"].text() != "transformComposite") throw DataError("Unknown value");
  enum Type { kMove, kTurn, kScale };
  std::vector<Mat4> transforms;
  for (int i = 0; i < count_; ++i) {
    // Each particle starts from the identity and takes the steps in list order. Random steps are
    // drawn anew for each, and equal results are not folded, so there is one matrix per particle.
    Mat4 all(1);
    for (const Value& step : record["data"]["transforms"].items()) {
      using namespace platform::draw3d;
      const Value& value = step["data"];
      const Kind* kind = Find(value["id"].textOr(""));
      if (!kind || kind->family != Family::Vector) throw DataError("Unknown value parser");
      const Vec3 v(kind->draw(value["data"], {i, count_, random_}));
      switch (step["type"].toInt()) {
        case kScale:
          all = AppendScale(all, v);
          break;
        case kTurn:
          all = AppendRotation(all, v.x, {1, 0, 0});
          all = AppendRotation(all, v.y, {0, 1, 0});
          all = AppendRotation(all, v.z, {0, 0, 1});
          break;
        // Any type other than a turn or a scale is taken as a move.
        default:
          all = AppendTranslation(all, v);
      }
    }
    transforms.push_back(all);
  }
  return transforms;
}

std::vector<Vec4> Values::ReadCells(const Value& record) {
  const Value& data = record["data"];
  // At least one column and one row, so that nothing below divides by 0.
  const int columns = std::max(data["numColumns"].toInt(), 1);
  const int rows = std::max(data["numRows"].toInt(), 1);
  std::vector<Vec4> cells;
  for (int i = 0; i < count_; ++i) {
    // Numbers past the last cell wrap round and fractions are cut off. With 4 columns and 2 rows,
    // 14.7 becomes 6.7 and then cell 6: column 2, row 1, giving (0.5, 0.5, 0.25, 0.5).
    const int cell = static_cast<int>(
        std::fmod(Scalar(data["selectedValue"], {i, count_, random_}), float(columns * rows)));
    cells.emplace_back(float(cell % columns) / float(columns), float(cell / columns) / float(rows),
                       1 / float(columns), 1 / float(rows));
  }
  return cells;
}

// Draws nothing and does not look at the id; a record without a plain `value` gives 0.
float Values::NumberOf(const Value& record) { return Number(record["data"]["value"]); }

Values::Range Values::RangeOf(const Value& record) {
  const Value& data = record["data"];
  if (const Value& anchors = data["anchorDatas"]; anchors.size() > 0) {
    // Starts inside out, so that the first anchor sets both ends.
    Range range{1e9, -1e9};
    for (const Value& anchor : anchors.items()) {
      range.least = std::min(range.least, anchor["y"].toNumber());
      range.greatest = std::max(range.greatest, anchor["y"].toNumber());
    }
    return range;
  }
  const double value = data["value"].numberOr(0);
  // A constant has neither min nor max, and both fall back to its value: 5 gives 5 to 5, while min
  // 1 and max 3 give 1 to 3.
  return {data["min"].numberOr(value), data["max"].numberOr(value)};
}

}  // namespace effects
