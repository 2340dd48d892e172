// prices.h
// What things cost, as players read it and as the server reckons it.
#pragma once

#include <string>

#include "base/value/value.h"

namespace common {

// An amount of money in at most four signs, cut and not rounded: "9999", "1.5万", "123万", "2.31亿".
std::string PriceText(double amount);

struct ItemPrice {
  std::string id;
  int num = 0;  // 0: there is no price
};
// What one more cell of the bag costs when so many were opened. `need` is "openPropNeed" of the
// table "pubinfo": [[0, 3], [["prop6", 1]], [["prop6", 2]], [["prop6", 5]]] asks for one up to the
// first cell, for two up to the third, then for five.
ItemPrice BagCellPrice(const base::Value& need, int opened);

}  // namespace common
