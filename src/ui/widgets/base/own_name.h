// own_name.h
// Names under which widgets register at the maker: no two are alike.
#pragma once

#include <string>

namespace ui {

inline std::string OwnName(std::string prefix) {
  static int number = 0;
  return std::move(prefix) + std::to_string(++number);
}

}  // namespace ui
