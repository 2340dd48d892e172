// place.h
// A place in the scene, as whole numbers; from the hero on, where it says so.
#pragma once

#include "writing/names.h"

namespace writing {

struct Place {
  int x = 0, y = 0, z = 0;
  bool xOnPlayer = false, yOnPlayer = false, zOnPlayer = false;
  void Fields(auto&& field) {
    field("x", x);
    field("y", y);
    field("z", z);
    field("xOnPlayer", xOnPlayer);
    field("yOnPlayer", yOnPlayer);
    field("zOnPlayer", zOnPlayer);
  }
};

}  // namespace writing
