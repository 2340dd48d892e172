// angles.h
// Directions on the ground, in degrees: 0 is +x, 90 is -z, 180 is -x, 270 is +z.
#pragma once

#include "ai/out_interface.h"

namespace ai {

// Into 0 to 360; 360 itself stays.
double getResizeAngle(double angle);
// Where (x, z) points; 270 for no direction at all.
double getDirect(double x, double z);
// Turned about the vertical axis by a whole number of degrees.
Point rotateVector3D(const Point& vector, double degrees);
// Between two directions, 0 to 180.
double AngleBetween(double a, double b);

}  // namespace ai
