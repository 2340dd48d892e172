// solid.h
// Collects the flat faces of scenery. A face is drawn twice: in ink, and a little smaller in its
// colour before that, so every edge has its outline from all sides.
#pragma once
#include "content/tool/figures/paint/outline.h"
#include "content/tool/figures/paint/patch.h"
#include "content/tool/figures/shape/model.h"

namespace content::figures {

class Solid {
 public:
  // Where an outline lies: its x runs along `across`, its y along `up`, as seen from outside.
  struct Plane {
    glm::vec3 origin{0}, across{1, 0, 0}, up{0, 1, 0};
    glm::vec3 normal() const { return glm::normalize(glm::cross(up, across)); }
  };
  // A colour, or a picture that spans a rectangle of the plane.
  struct Skin {
    Color color{1};
    bool shaded = true;  // by the side that it faces; not what lies on the ground
    const Patch* picture = nullptr;
    glm::vec2 from{0}, size{1};
  };

  void Face(const Plane& plane, const Outline& outline, const Skin& skin, float ink);
  // A tube along the points; w is the radius.
  void Pole(const std::vector<glm::vec4>& points, int sides, Color color);

  // All further faces move with this joint.
  void Follow(int joint) { joint_ = joint; }

  size_t triangles() const { return corners_.size() / 3; }
  // Paints the texture; the mesh finds its colours in it.
  Mesh Finish(Canvas& texture);

 private:
  struct Corner {
    glm::vec3 place, normal;
    int patch, joint;
    glm::vec2 at;  // 0..1 in the patch
  };
  int Swatch(Color color);
  int Picture(const Patch& picture);
  void Fill(const Plane& plane, const Outline& outline, int patch, const Skin& skin);

  std::vector<Corner> corners_;  // three for each triangle
  std::vector<Patch> patches_;
  int joint_ = 0;
};

}  // namespace content::figures
