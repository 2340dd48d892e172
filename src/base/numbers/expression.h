// expression.h
// Arithmetic from data: damage, angles, layouts. Numbers, parentheses and two-sided operators, from
// weak to strong: + -; * / \; ^ %; < (the smaller) > (the larger). Equal strength groups from the
// left. A sign that stands where a number should puts a 0 before itself and is an ordinary operator
// then: -2^2 is -4, 5--3 is 2 and 3*-2 is -2, while 3*(-2) is -6.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace base {

class Expression {
 public:
  // `names` are variables, found longest first; their values are bound by position. A value below 0
  // counts as if its text stood there, sign first.
  static Expression Compile(std::string_view text, std::span<const std::string> names = {});

  // Nothing when the text holds no value; NaN when it makes no sense. Takes no memory.
  std::optional<double> Evaluate(std::span<const double> values = {}) const;

 private:
  // A number, the number of a variable, or a character: an operator or a parenthesis.
  struct Token {
    enum class Kind : std::uint8_t { Number, Variable, Mark } kind = Kind::Mark;
    char mark = 0;
    std::size_t variable = 0;
    double number = 0;
  };
  class Run;

  std::vector<Token> tokens_;
};

std::optional<double> Evaluate(std::string_view text);

}  // namespace base
