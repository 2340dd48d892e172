// camera.h
// The eye of a view: a node that looks along its own +z.
#pragma once

#include <array>

#include "platform/draw3d/scene/node.h"

namespace platform::draw3d {

struct Lens {
  float fieldOfView = 60;  // degrees from the lower to the upper edge
  float near = 20;
  float far = 3000;

  // How far the right and the upper edge lie aside, for each unit of depth.
  Vec2 slopes(float aspect) const;
};

// A point of the scene in the picture. `depth` is the distance along the line of sight, negative
// behind the camera.
struct Projected {
  float x = 0, y = 0, depth = 0;
};

// (a, b, c, d) with normals inward: a point is outside when ax + by + cz - d < 0 for one of them.
// Near, far, left, right, bottom, top.
using Planes = std::array<Vec4, 6>;
Planes PlanesOf(const Mat4& camera, const Lens& lens, float aspect);
// False when the box lies wholly outside one plane.
bool Reaches(const Planes& planes, const Bounds& box);

class Camera : public Node {
 public:
  Lens lens;
  float aspect = 16.0f / 9;  // width / height; the view sets it

  // Turns +z to a point of the scene. Looking straight along `up` keeps the last sideways axis.
  void LookAt(Vec3 point, Vec3 up = Vec3(0, 1, 0));

  // x and y from -1 to 1, y down. Ask `Sees` first: points behind the camera have a place too.
  Projected Project(Vec3 point) const;
  Vec3 Unproject(Projected place) const;

  // The corners of what it sees, in its own space: left bottom, left top, right top, right bottom,
  // first of the near plane, then of the far one.
  std::array<Vec3, 8> Corners() const;
  draw3d::Planes Planes() const { return PlanesOf(SceneTransform(), lens, aspect); }
  bool Sees(const Bounds& box) const { return Reaches(Planes(), box); }

  // Between the last frame and the present one.
  Lens ShownLens(float blend) const;

 protected:
  Ref<Node> CloneSelf() const override;
  void Remember() override { lastLens_ = lens; }

 private:
  Lens lastLens_;
};

}  // namespace platform::draw3d
