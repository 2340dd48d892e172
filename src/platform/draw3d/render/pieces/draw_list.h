// draw_list.h
// What one picture draws, and in which order. Works without a graphics card; it is filled anew for
// each picture, so it takes no memory.
#pragma once

#include <vector>

#include "platform/draw3d/material/look.h"
#include "platform/draw3d/view/sight.h"

namespace platform::draw3d {

inline constexpr std::uint8_t kFigureBits = 127;

// One call: a run of triangles of a mesh, or a row of billboards or of particle layers.
struct Piece {
  const Sight::SeenMesh* mesh = nullptr;
  const Sight::SeenBillboard* billboard = nullptr;  // the first of its row
  const Sight::SeenParticles* particles = nullptr;  // likewise
  const Material* material = nullptr;
  std::uint32_t first = 0, count = 0;  // indices
  float alpha = 1;                     // of the mesh alone
  float depth = 0;
  std::uint32_t order = 0;  // in the scene
  Finish finish = Finish::Plain;
  std::uint8_t figure = 0;  // tells the meshes of a picture apart in the stencil
  std::uint32_t values = 0, changes = 0, skin = 0;  // where its uniform blocks stand

  bool skinned() const;
  const Outline* outline() const;
  const XRay* xRay() const;
};

struct DrawList {
  void Build(const Sight& sight);

  std::vector<Piece> opaque;           // the plain layer
  std::vector<Piece> avatars;          // show through what of the above hides them
  std::vector<Piece> blended;          // from far to near
  std::vector<Piece> topmost;          // from far to near, never hidden: effects
  std::vector<Piece> casters;          // what throws shadows
  const Light* shadowLight = nullptr;  // whose shadow map some material asks for

 private:
  void Enter(const Sight::SeenMesh& seen);
  void Enter(const Sight::SeenBillboard& seen);
  void Enter(const Sight::SeenParticles& seen);
  void Enter(Piece piece);
  std::uint32_t order_ = 0;
  std::uint8_t figure_ = 0;
};

}  // namespace platform::draw3d
