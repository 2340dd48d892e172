// figure.h
// A model made for tests: a column of boxes on a chain of joints, with a clip that bends it and one
// that lies it down.
#pragma once

#include "platform/draw3d/model/model.h"

namespace platform::draw3d {

struct FigureSize {
  int joints = 5;
  int boxesPerJoint = 1;
  int frames = 10;
  int clips = 2;  // "bend", which loops, and "fall", which does not; more are "move2", "move3", ...
};

// Each joint stands 10 units above the one below it; joint 0 is the root on the ground.
Model MakeFigure(const FigureSize& size = {});

}  // namespace platform::draw3d
