// posed_shapes.h
// Figures in the pose of one picture. A graphics card moves their skin along with their joints at
// every draw, and hardly feels it. Where the processor draws, it is much of the work, and a figure
// is drawn three times: as shadow, body and outline. There each is posed once a picture.
#pragma once

#include <memory>
#include <vector>

#include "platform/draw2d/gpu/mesh.h"
#include "platform/draw3d/render/pieces/draw_list.h"

namespace platform::draw3d {

class PosedShapes {
 public:
  struct Vertex {
    Vec3 place, normal, outward;
    Vec2 uv;
  };

  // A new picture begins.
  void Clear() { placed_.clear(); }
  // A skinned piece; the program is that of a rigid one.
  void Draw(const Piece& piece);

 private:
  draw2d::gpu::Mesh& Pose(const Sight::SeenMesh& seen);

  std::vector<std::pair<const Sight::SeenMesh*, draw2d::gpu::Mesh*>> placed_;
  std::vector<std::unique_ptr<draw2d::gpu::Mesh>> cards_;  // for the first, the second …
  std::vector<Vertex> vertices_;
};

}  // namespace platform::draw3d
