// reading.h
// How the entries of a script are written.
#pragma once

#include <cmath>
#include <string>

#include "base/text/text.h"
#include "base/value/value.h"
#include "common/maths/collision.h"
#include "writing/film.h"

namespace cutscene {

using base::Value;
using common::Vector;

// "x,y,z"; what is missing or no number is 0.
inline Vector NumbersOf(const std::string& text, double missing = 0) {
  const auto parts = base::Split(text, ",");
  const auto at = [&](std::size_t i) {
    const double number = i < parts.size() ? base::ParseReal(parts[i]) : NAN;
    return std::isnan(number) ? missing : number;
  };
  return {at(0), at(1), at(2)};
}
inline Vector PlaceOf(const std::string& text) {
  const Vector place = NumbersOf(text);
  return {std::trunc(place.x), std::trunc(place.y), std::trunc(place.z)};
}

// Seconds, whichever of its times is the later one.
inline double LengthOf(const writing::Duration& step) {
  return std::abs(step.endTime - step.beginTime);
}

// 0 counts as not given.
inline double NumberOr(double given, double usual) {
  return given == 0 || std::isnan(given) ? usual : given;
}

}  // namespace cutscene
