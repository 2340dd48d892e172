#include "common/record_tree.h"

#include <algorithm>
#include <cmath>

#include "base/text/text.h"

namespace common {

int JudgeVer(std::string_view a, std::string_view b) {
  if (a.empty() || b.empty()) return 0;
  const auto left = base::Split(a, "."), right = base::Split(b, ".");
  for (std::size_t i = 0; i < std::max(left.size(), right.size()); ++i) {
    const std::int32_t mine = i < left.size() ? getIntWithStr(left[i]) : 0;
    const std::int32_t other = i < right.size() ? getIntWithStr(right[i]) : 0;
    if (mine != other) return mine > other ? 1 : -1;
  }
  return 0;
}

double recalculateRatioVal(double ratio) {
  constexpr double kShortest = 0.12;
  const double rest = 1 - std::clamp(ratio, 0.0, 1.0);
  return std::clamp(1.08 - std::pow(rest, 8), kShortest, 1.0);
}

}  // namespace common
