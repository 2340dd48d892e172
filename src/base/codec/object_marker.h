// object_marker.h
// The first byte of each value in the object form. Private to its reader and writer.
#pragma once

#include <cstdint>

namespace base {

inline constexpr int kDeepestObject = 256;

enum class Marker : std::uint8_t {
  None,
  Null,
  False,
  True,
  Integer,  // 29 bits with sign
  Real,
  Text,
  XmlDocument,
  Date,
  List,
  Record,
  Xml,
  Bytes,
  IntVector,
  UintVector,
  RealVector,
  ObjectVector,
  Dictionary,
};

}  // namespace base
