// sight.h
// What one picture shows: everything of a scene that the camera may see, placed between the last
// two frames. The renderer keeps one and fills it anew for each picture, so it takes no memory.
#pragma once

#include <vector>

#include "platform/draw3d/view/camera.h"

namespace platform::draw3d {

class Billboard;
class Mesh;
class ParticleMesh;

class Sight {
 public:
  struct SeenMesh {
    Mesh* mesh;
    Mat4 transform;  // to the scene
    Bounds box;      // in the scene, with room for its limbs
    float depth;     // of its centre along the line of sight, less its zOffset
    float blend;     // for its animator
    bool inPicture;  // false: too far aside, and here only for its shadow
  };
  struct SeenBillboard {
    Billboard* billboard;
    Vec3 center;  // in the scene
    Vec2 size;    // with all scales
    float depth;
  };

  struct SeenParticles {
    ParticleMesh* mesh;
    Mat4 transform;  // to the scene
    float depth;
    float time;  // of the layer, in seconds
  };

  // `blend` runs from 0, the last frame, to 1, the present one.
  void Gather(Node& scene, const Camera& camera, float blend);

  // In the order of the scene. Only meshes that have a material.
  std::vector<SeenMesh> meshes;
  std::vector<SeenBillboard> billboards;
  std::vector<SeenParticles> particles;

  // The camera of this picture. Depth runs from -1 at the near plane to 1 at the far one.
  Mat4 cameraTransform{1};  // camera to scene
  Mat4 view{1};             // scene to camera
  Mat4 projection{1};
  Planes planes{};

  // For nodes: enter themselves, or nothing when they are out of sight.
  void Enter(Mesh& mesh, const Mat4& transform, float blend);
  void Enter(Billboard& billboard, const Mat4& transform);
  void Enter(ParticleMesh& mesh, const Mat4& transform, float blend);
};

}  // namespace platform::draw3d
