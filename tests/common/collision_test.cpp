#include "common/maths/collision.h"

#include "base/codec/json.h"
#include "common/maths/math_ex.h"

namespace common {
namespace {

TEST(Collision, BoxesInBothForms) {
  const Box cube =
      ReadBox(base::ParseJson(R"({"x":0,"y":0,"z":0,"width":2,"height":2,"depth":2})"));
  EXPECT_TRUE(OBB3D(cube, cube, {}, {2, 0, 0}));
  EXPECT_FALSE(OBB3D(cube, cube, {}, {2.01, 0, 0}));
  // The same cube on its edge, turned by 45° about z: it reaches √2 from its centre.
  const double s = std::sqrt(0.5);
  Box edge = cube;
  edge.center = {};
  edge.axes = {{{s, s, 0}, {-s, s, 0}, {0, 0, 1}}};
  edge.turned = true;
  EXPECT_TRUE(OBB3D(cube, edge, {1.4, -1, 0}));
  EXPECT_FALSE(OBB3D(cube, edge, {1.42, -1, 0}));
  EXPECT_FALSE(OBB3D(cube, edge, {1.3, 1.3, 0}));  // upright boxes around them would meet
  // Only the cross product of two edges parts these long bars.
  Box bar = {.size = {20, 1, 1}}, cross = bar;
  cross.axes = {{{0, s, s}, {1, 0, 0}, {0, s, -s}}};
  cross.turned = true;
  EXPECT_TRUE(OBB3D(bar, cross, {}, {0, 0, 1}));
  const Box doubled = BoundZoom3D(cube, 2);
  EXPECT_EQ(doubled.center, (Vector{2, 2, 2}));
  EXPECT_EQ(doubled.size, (Vector{4, 4, 4}));
}

TEST(Collision, SpheresAndTurnedClickAreas) {
  const Sphere ball = SphereZoom3D(ReadSphere(base::ParseJson(R"({"x":1,"radius":1})")), 2);
  EXPECT_TRUE(SphereIntersect(ball, ball, {}, {0, 4, 0}));
  EXPECT_FALSE(SphereIntersect(ball, ball, {}, {0, 4.01, 0}));
  EXPECT_TRUE(HitPoint2D(0, 0, 10, 5, 0, 0, 0));
  EXPECT_FALSE(HitPoint2D(0, 0, 10, 5, 0, 10, 0));
  EXPECT_TRUE(HitPoint2D(0, 0, 10, 5, 90, -4, 9));  // turned about its corner, to the left
  EXPECT_TRUE(HitPoint2D(0, 0, 10, 5, 90, -5.9, 9));
  EXPECT_FALSE(HitPoint2D(0, 0, 10, 5, 90, -6.1, 9));
  EXPECT_FALSE(HitPoint2D(0, 0, 10, 5, 90, 4, 9));
}

TEST(MathEx, SplitsNumbersIntoGlyphs) {
  const struct {
    double number;
    DigitStyle style;
    std::vector<int> glyphs;
  } kCases[] = {
      {-5, {.leastDigits = 3}, {12, 0, 0, 5}},
      {12.5, {}, {1, 2, 10, 5, 0}},
      {12.1, {}, {1, 2, 10, 1, 0}},
      {12.999, {}, {1, 2, 10, 9, 9}},
      {7, {.showPlus = true}, {11, 7}},
      {2.5, {.decimals = 0}, {2}},
      {0.25, {.percent = true}, {0, 2, 5, 13}},
      {0.29, {.percent = true}, {0, 2, 9, 13}},
      {1, {.percent = true}, {1, 0, 0, 13}},
      {5e9, {}, {5, 0, 0, 0, 0, 0, 0, 0, 0, 0}},
  };
  for (const auto& [number, style, glyphs] : kCases) EXPECT_EQ(SplitDigit(number, style), glyphs);
}

TEST(MathEx, AnglesAndDirections) {
  constexpr double kPi = std::numbers::pi;
  const std::pair<Vector, double> kCases[] = {{{0, 0}, 1.5 * kPi},    {{0, 1}, 0.5 * kPi},
                                              {{-1, 0}, kPi},         {{1, -1}, 1.75 * kPi},
                                              {{-1, -1}, 1.25 * kPi}, {{1, 0}, 0}};
  for (const auto& [v, angle] : kCases) EXPECT_DOUBLE_EQ(CalculateAngle(v.x, v.y), angle);
  EXPECT_EQ(GetComponent({3, 0, 4}, 10), (Vector{6, 0, 8}));
  EXPECT_EQ(GetComponent({}, 10), Vector());
  EXPECT_NEAR(Rotation(1, 0, 90).y, 1, 1e-12);
}

}  // namespace
}  // namespace common
