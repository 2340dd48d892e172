// sl_card_math.h
// Small sums of the ring of cards.
#pragma once

#include <vector>

namespace ui {

struct SLCardMath {
  // `count` numbers that run from one to the other, with gaps that grow towards the one that is
  // farther from 0: 400, 291.25, 205, 141.25, 100.
  static std::vector<double> GetCenterNumList(double from, double to, int count);
  // 1: up to a larger number, -1: down, 0: they are equal.
  static int GetDeriction(double from, double to) { return (to > from) - (to < from); }
};

}  // namespace ui
