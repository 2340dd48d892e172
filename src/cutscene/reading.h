// reading.h
// How the entries of a script are written.
#pragma once

#include <cmath>
#include <string>

#include "base/text/text.h"
#include "base/value/value.h"
#include "common/maths/collision.h"

namespace cutscene {

using base::Value;
using common::Vector;

// "x,y,z"; what is missing or no number is 0.
inline Vector NumbersOf(const Value& text, double missing = 0) {
  const std::string all = text.textOr("");
  const auto parts = base::Split(all, ",");
  const auto at = [&](std::size_t i) {
    const double number = i < parts.size() ? base::ParseReal(parts[i]) : NAN;
    return std::isnan(number) ? missing : number;
  };
  return {at(0), at(1), at(2)};
}
inline Vector PlaceOf(const Value& text) {
  const Vector place = NumbersOf(text);
  return {std::trunc(place.x), std::trunc(place.y), std::trunc(place.z)};
}

// Seconds from "beginTime" to "endTime".
inline double TimeOf(const Value& entry) {
  return entry["endTime"].numberOr(0) - entry["beginTime"].numberOr(0);
}
// The same, whichever is the later one.
inline double LengthOf(const Value& entry) { return std::abs(TimeOf(entry)); }

// The key's number, where 0 counts as not given.
inline double NumberOr(const Value& number, double usual) {
  const double given = number.numberOr(usual);
  return given == 0 || std::isnan(given) ? usual : given;
}

}  // namespace cutscene
