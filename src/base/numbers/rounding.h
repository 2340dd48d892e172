// rounding.h
// Whole numbers from real ones. Never cast a real to an integer by hand: NaN gives 0 here, and
// numbers out of range have a rule. Which word a rule uses ("cut", "rounded down", "rounded")
// decides the function.
#pragma once

#include <cstdint>

namespace base {

std::int32_t ToInt32(double x);   // cut, wrapped to 32 bits; what `Value::toInt` does
std::int64_t ToInt64(double x);   // cut, held at the ends of the range
std::int32_t Cut(double x);       // toward zero:            2.9 ->  2, -2.9 -> -2
std::int32_t FloorInt(double x);  // toward minus infinity:  2.9 ->  2, -2.1 -> -3
std::int32_t CeilInt(double x);   // toward plus infinity:   2.1 ->  3, -2.9 -> -2
std::int32_t RoundInt(double x);  // halves upward:          2.5 ->  3, -2.5 -> -2
std::int32_t Half(double x);      // for layouts: cut, then shifted right by one: -7 -> -4

// Halves upward at `decimals` places: 33.35 -> 33.4 with 1.
double RoundTo(double x, int decimals);

}  // namespace base
