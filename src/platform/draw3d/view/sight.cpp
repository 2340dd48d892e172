/*
 * Collects what one picture needs. Gather empties the lists, sets up the camera between two frames
 * and sends itself through the scene, whose nodes come back through Enter. Each Enter tests
 * against `planes` and measures depth with `view`, so both must be set before the scene is shown.
 * The entries point to the nodes without owning them.
 */
#include "platform/draw3d/view/sight.h"

#include <algorithm>

#include "platform/draw3d/material/material.h"
#include "platform/draw3d/particles/particle_mesh.h"
#include "platform/draw3d/scene/billboard.h"
#include "platform/draw3d/scene/mesh.h"

namespace platform::draw3d {
namespace {

// Depth from -1 at the near plane to 1 at the far one.
Mat4 ProjectionOf(const Lens& lens, float aspect) {
  const Vec2 slopes = lens.slopes(aspect);
  const float range = lens.far - lens.near;
  Mat4 matrix(0);
  matrix[0][0] = 1 / slopes.x;
  matrix[1][1] = 1 / slopes.y;
  matrix[2][2] = (lens.far + lens.near) / range;
  // Makes w the depth, positive ahead as the camera looks along +z. With near 1 and far 3, depth 1
  // gives -1 / 1 and depth 3 gives 3 / 3.
  matrix[2][3] = 1;
  matrix[3][2] = -2 * lens.far * lens.near / range;
  return matrix;
}

bool HasMaterial(const Mesh& mesh) {
  return mesh.material || std::any_of(mesh.moreMaterials.begin(), mesh.moreMaterials.end(),
                                      [](auto& material) { return bool(material); });
}

// Arms and legs reach further than in the pose that was modelled.
Bounds Reach(const Mesh& mesh) {
  // Half the size is added on each side, so 0 to 10 becomes -5 to 15.
  Bounds box = mesh.bounds();
  if (!mesh.animator) return box;
  const Vec3 more = box.size() / 2.0f;
  return {box.min - more, box.max + more};
}

}  // namespace

void Sight::Gather(Node& scene, const Camera& camera, float blend) {
  meshes.clear();
  billboards.clear();
  particles.clear();
  const Lens lens = camera.ShownLens(blend);
  cameraTransform = camera.ShownTransform(blend);
  view = glm::inverse(cameraTransform);
  projection = ProjectionOf(lens, camera.aspect);
  planes = PlanesOf(cameraTransform, lens, camera.aspect);
  scene.Show(*this, Mat4(1), blend);
}

void Sight::Enter(Mesh& mesh, const Mat4& transform, float blend) {
  if (!mesh.geometry || !HasMaterial(mesh)) return;
  const Bounds box = Reach(mesh).Transformed(transform);
  const bool inPicture = Reaches(planes, box);
  // Something outside the picture may still throw its shadow into it.
  if (!inPicture && !mesh.castsShadows) return;
  const float depth = TransformPoint(view, box.center()).z - mesh.zOffset;
  meshes.push_back({&mesh, transform, box, depth, blend, inPicture});
}

void Sight::Enter(Billboard& billboard, const Mat4& transform) {
  if (!billboard.material || billboard.alpha <= 0) return;
  const Vec3 center(transform[3]);
  // The length of an axis is its scale, however the node is turned.
  const Vec2 size(billboard.width * glm::length(Vec3(transform[0])),
                  billboard.height * glm::length(Vec3(transform[1])));
  // Half the diagonal in every direction holds the billboard whichever way it faces: 6 x 8 gives
  // 5.
  const Vec3 reach(glm::length(size) / 2);
  if (!Reaches(planes, {center - reach, center + reach})) return;
  billboards.push_back(
      {&billboard, center, size, TransformPoint(view, center).z - billboard.zOffset});
}

void Sight::Enter(ParticleMesh& mesh, const Mat4& transform, float blend) {
  if (!mesh.material || mesh.alpha <= 0) return;
  // One number serves all three axes, as a cube round the mesh's origin.
  const Vec3 reach(mesh.layer->parts().bounds);
  // Those that follow may be left far behind.
  const bool isSeen =
      mesh.layer->follow() || Reaches(planes, Bounds{-reach, reach}.Transformed(transform));
  if (!isSeen) return;
  const float depth = TransformPoint(view, Vec3(transform[3])).z - mesh.zOffset;
  particles.push_back({&mesh, transform, depth, mesh.ShownTime(blend)});
}

}  // namespace platform::draw3d
