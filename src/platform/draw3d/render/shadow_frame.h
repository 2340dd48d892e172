// shadow_frame.h
// Where the shadow map looks: as closely as possible round what throws shadows into the picture, so
// that they are crisp. Its steps keep the edges of shadows still while figures move.
#pragma once

#include <optional>

#include "platform/draw3d/render/pieces/draw_list.h"

namespace platform::draw3d {

struct ShadowFrame {
  static constexpr int kMapSize = 2048;

  Mat4 toMap{1};    // scene to the map, 0 to 1
  float texel = 1;  // units
  float depth = 1;  // units from the nearest to the furthest
  float end = 0;    // distance from the camera up to which there are shadows
  float fade = 1;   // over this length before it they fade out
};

// None when nothing throws a shadow into the picture.
std::optional<ShadowFrame> FrameShadows(const Sight& sight, const DrawList& list);

}  // namespace platform::draw3d
