// figure.h
// A figure as it is described: skeleton, painted patches, and shapes made of rings of points.
#pragma once
#include <string>
#include <vector>

#include "content/tool/figures/motion/rig.h"
#include "content/tool/figures/paint/patch.h"

namespace content::figures {

// The share of a joint in a ring's movement.
struct Pull {
  int joint = 0;
  float weight = 1;
};

struct Ring {
  std::vector<glm::vec3> points;  // from the back over the figure's right, once round
  std::vector<Pull> pulls;        // at most 3, the strongest first
  float v = 0;                    // place on the patch, 0 = its lower edge
};

struct Shape {
  std::string part;   // name of the sub-mesh
  std::string patch;  // wrapped round: its middle is the front
  std::vector<Ring> rings;
  bool open = false;   // without lids, where other shapes hide the ends
  bool sheet = false;  // its rings do not close
};

struct Figure {
  Rig rig;
  std::vector<Patch> patches;
  std::vector<Shape> shapes;
};

Figure ReadFigure(const std::string& path);

}  // namespace content::figures
