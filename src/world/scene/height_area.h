// height_area.h
// A rectangle on the ground: x and z of its lower corner, its size along both.
#pragma once

namespace world {

struct GroundArea {
  double x = 0, z = 0, width = 0, depth = 0;

  bool Holds(double px, double pz) const {
    return x <= px && px < x + width && z <= pz && pz < z + depth;
  }
};

}  // namespace world
