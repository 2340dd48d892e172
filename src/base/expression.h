// expression.h
// Arithmetic from data: damage, angles, layouts. Numbers, parentheses and two-sided operators, from
// weak to strong: + -; * / \; ^ %; < (the smaller) > (the larger). Equal strength groups from the
// left. A sign that stands where a number should acts on a 0 before it, so 3*-2 is -6 and -2^2 is
// -4.
#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace base {

class Expression {
 public:
  // `names` are variables, found longest first; their values are bound by position.
  static Expression Compile(std::string_view text, std::span<const std::string> names = {});

  // Nothing when the text holds no value. Takes no memory.
  std::optional<double> Evaluate(std::span<const double> values = {}) const;

 private:
  struct Step;
  std::vector<Step> steps_;
};

std::optional<double> Evaluate(std::string_view text);

}  // namespace base
