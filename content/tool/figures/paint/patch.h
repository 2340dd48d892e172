// patch.h
// Painted pieces of a texture.
#pragma once
#include <string>
#include <vector>

#include "content/tool/figures/paint/canvas.h"

namespace content::figures {

// One flat shape of paint, in the units of its patch: x from the middle to the right (on a figure's
// front: to its left), y upwards from the lower edge.
struct Paint {
  Color color;
  std::vector<glm::vec2> outline;
};

struct Patch {
  std::string name;
  float width = 1, height = 1;  // in units
  std::vector<Paint> paints;
  Rect area;  // in the texture; the painter sets the place
};

// Throws when there is none of this name.
const Patch& FindPatch(const std::vector<Patch>& patches, const std::string& name);
// Gives every patch its place and paints it. The height is the least power of two that will do.
Canvas PaintTexture(std::vector<Patch>& patches);

}  // namespace content::figures
