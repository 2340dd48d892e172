/*
 * Shortens amounts of money to a few signs for display, and looks up the price of the next bag
 * cell in a table of limits.
 */
#include "common/rules/prices.h"

#include <algorithm>

namespace common {

std::string PriceText(double amount) {
  constexpr double kTenThousand = 1e4, kHundredMillion = 1e8;
  constexpr std::size_t kSigns = 4;
  if (amount < kTenThousand) return base::NumberToText(amount);
  const bool huge = amount >= kHundredMillion;
  std::string text = base::NumberToText(amount / (huge ? kHundredMillion : kTenThousand));
  // 1234567 becomes "123.4567", is cut to "123." and loses the point on its way through a number.
  // 12345678 has its point at place 4 and gives "1234".
  if (text.find('.') < kSigns) {  // the whole part is never cut
    text = base::NumberToText(base::TextToNumber(text.substr(0, kSigns)));
  } else {
    text = text.substr(0, text.find('.'));
  }
  return text + (huge ? "亿" : "万");
}

ItemPrice BagCellPrice(const base::Value& need, int opened) {
  const auto limits = need[0].items();
  const auto limit =
      std::ranges::find_if(limits, [&](const base::Value& most) { return opened <= most.toInt(); });
  const auto priceAt = [&](std::size_t entry) {
    const base::Value& pair = need[entry][0];
    return ItemPrice{pair[0].textOr(""), pair[1].toInt()};
  };
  // Entry 0 holds the limits, so prices start at 1. With limits [0, 3], 2 opened cells take entry
  // 2, and 4 take entry 3, the one after all limits.
  const ItemPrice price = priceAt(std::size_t(limit - limits.begin()) + 1);
  return price.num > 0 ? price : priceAt(limits.size() + 1);
}

}  // namespace common
