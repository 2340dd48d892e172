#include "base/numbers/expression.h"

#include <cmath>
#include <limits>

namespace base {
namespace {

TEST(Expression, FollowsItsOwnRules) {
  const double nan = std::numeric_limits<double>::quiet_NaN();
  const struct {
    std::string_view text;
    std::optional<double> value;
  } cases[] = {
      {"1 + 2*3", 7},
      {"(1+2)*3", 9},
      {"10-2-3", 5},
      {"2^3^2", 64},
      {"2*3%4", 6},
      {"1+5<3", 4},
      {"2*3>4", 8},
      {"2^(1+1)*3", 12},
      {"1 2", 12},
      {"((-3))", -3},
      {"-2^2", -4},
      {"(-2)^2", 4},
      {"7\\2", 3},
      {"-7\\2", -3},
      {"-7%3", -1},
      {"5\\0", 0},
      {"5%0", nan},
      {"(1+2", 3},
      {"2+", 2},
      {"5/0", std::numeric_limits<double>::infinity()},
      {"1.2.3+1", nan},
      {"-", 0},
      {"2*(", nan},
      {"(-", {}},
      {"", {}},
      {"  ", {}},
      {".5+5.", 5.5},
      {"2a", nan},
      {"1)", nan},
      {"2(3)", nan},
      {"(2)(3)", nan},
      {"*3", nan},
      {"1e5", nan},
      {"1\t", nan},
      // signs behind operators
      {"3*-2", -2},
      {"3*(-2)", -6},
      {"5--3", 2},
      {"5-(-3)", 8},
      {"5*-3", -3},
      {"2^-1", 0},
  };
  for (const auto& c : cases) {
    const auto value = Evaluate(c.text);
    const bool bothNaN = value && c.value && std::isnan(*value) && std::isnan(*c.value);
    EXPECT_TRUE(bothNaN || value == c.value) << c.text << " gives " << value.value_or(-999);
  }
}

TEST(Expression, BindsValuesAsIfTheirTextStoodThere) {
  const std::string names[] = {"attack.life", "attack.lifeMax", "x"};
  const Expression damage = Expression::Compile("attack.lifeMax*2 - attack.life/x", names);
  EXPECT_EQ(damage.Evaluate(std::vector<double>{10, 100, 2}), 195);
  EXPECT_EQ(Expression::Compile("3*x", names).Evaluate(std::vector<double>{0, 0, -2}), -2);
  EXPECT_EQ(Expression::Compile("5x", names).Evaluate(std::vector<double>{0, 0, -2}), 3);
  const Expression square = Expression::Compile("x^2", names);
  EXPECT_EQ(square.Evaluate(std::vector<double>{0, 0, -3}), -9);
  std::string deep = "1";
  for (int i = 0; i < 100; ++i) deep = "1+(" + deep + ")";
  EXPECT_EQ(Evaluate(deep), 101);
}

}  // namespace
}  // namespace base
