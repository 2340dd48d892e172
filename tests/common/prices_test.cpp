/*
 * Checks how amounts are shortened to 万 and 亿, and how the price of a bag cell grows with the
 * cells already opened.
 */
#include "common/rules/prices.h"

#include <gtest/gtest.h>

#include "base/codec/json.h"

namespace {

TEST(Prices, TakeFourSignsAtMost) {
  // Digits are cut off, not rounded: 12345 gives 1.23万. Whole digits stay, however many there are.
  const std::pair<double, const char*> kCases[] = {
      {9999, "9999"},       {15000, "1.5万"},       {12345, "1.23万"},     {100500, "10万"},
      {1234567, "123万"},   {99999999, "9999万"},   {231000000, "2.31亿"}, {12345600000000, "123456亿"}};
  for (const auto& [amount, text] : kCases) EXPECT_EQ(common::PriceText(amount), text);
}

TEST(Prices, CellsOfTheBagCostMoreAndMore) {
  // The first row holds the upper bounds of the price steps: 0 opened costs 1, 1 to 3 cost 2, and
  // anything above 3 takes the last price.
  const auto need = base::ParseJson(
      R"([[0,3],[["prop6",1]],[["prop6",2]],[["prop7",5]]])");
  const std::pair<int, int> kCases[] = {{0, 1}, {1, 2}, {3, 2}, {4, 5}, {100, 5}};
  for (const auto& [opened, num] : kCases) {
    EXPECT_EQ(common::BagCellPrice(need, opened).num, num) << opened;
  }
  EXPECT_EQ(common::BagCellPrice({}, 0).num, 0);
}

}  // namespace
