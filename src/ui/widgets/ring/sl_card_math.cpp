#include "ui/widgets/ring/sl_card_math.h"

namespace ui {

std::vector<double> SLCardMath::GetCenterNumList(double from, double to, int count) {
  if (count <= 1 || from == to)
    return std::vector<double>(count > 1 ? std::size_t(count) : 1, from);
  const bool opposite = from == -to;  // no parabola leads there: evenly, then
  std::vector<double> numbers;
  for (int i = 0; i < count; ++i) {
    const double even = from + (to - from) * i / (count - 1);
    numbers.push_back(opposite ? even : (even * even + from * to) / (from + to));
  }
  return numbers;
}

}  // namespace ui
