// arithmetic.h
// The value of a formula whose names are replaced by numbers already. Formulas that are used again
// and again are better compiled once: see base/numbers/expression.h, which also says how they are
// read.
#pragma once

#include "base/numbers/expression.h"

namespace common {

class Arithmetic {
 public:
  // Nothing when the text holds no value; NaN when it makes no sense.
  static std::optional<double> getStrResult(std::string_view text) { return base::Evaluate(text); }
};

}  // namespace common
