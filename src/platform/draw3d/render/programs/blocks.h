// blocks.h
// What the shaders are told, laid out as they read it (std140: everything in fours). Each struct
// mirrors the uniform block of its name in shaders.cpp.
#pragma once

#include <array>

#include "platform/draw3d/scene/space.h"

namespace platform::draw3d {

// Once a picture.
struct PictureBlock {
  static constexpr int kBinding = 0;
  Mat4 toPicture{1};  // scene to clip space
  Mat4 toShadow{1};   // scene to the shadow map, 0 to 1
  Vec4 eye{0};        // place of the camera
  Vec4 pixel{0};      // units that a pixel covers at distance 1, least width of outlines in pixels
  Vec4 shadow{0};     // distance of its end, 1 / length of its fading, size of a texel
  Vec4 bias{0};       // keeps a surface out of its own shadow: units along its normal, map per unit
};

struct LightBlock {
  Vec4 place{0, 1, 0, 0};  // of the light, 1; or the way towards it, 0
  Vec4 diffuse{0};         // its colour; 1 when the shadow map darkens it
  Vec4 specular{0};        // its colour
  Vec4 reach{0};           // strength = x + y * distance, between 0 and 1
};

// Once for each mesh and material.
struct PieceBlock {
  static constexpr int kBinding = 1;
  std::array<Vec4, 3> model{};  // rows: mesh to scene
  Vec4 color{1};                // times the texture; alpha of the whole
  Vec4 ambient{1};              // light from everywhere; threshold of alpha
  Vec4 cut{0};             // 1 = opaque; 1 = only adds light; gloss; tolerance of shadows in units
  Vec4 steps{1, 0, 0, 0};  // of diffuse light: levels, lower end of the soft edge, 1 = in use
  Vec4 fresnel{1, 1, 0, 0};  // power, share when seen straight, 1 = by half angle
  Vec4 outline{0};           // colour, size
  Vec4 xRay{0};              // colour
  Vec4 jointsUsed{1};        // 1 for each of a vertex's joints that counts
  Vec4 counts{0};            // lights, colour methods
  std::array<LightBlock, 4> lights{};
};

// A colour method: a matrix and an offset, then a mix towards another colour.
struct ChangeBlock {
  Mat4 factors{1};  // a column each for red, green, blue and alpha
  Vec4 offsets{0};
  Vec4 target{0};
  Vec4 share{0};  // x + y * distance, between 0 and 1; of the first and the second mirror
};

struct ChangesBlock {
  static constexpr int kBinding = 2;
  static constexpr int kMost = 8;
  std::array<ChangeBlock, kMost> changes{};
  std::array<Vec4, 2> mirrors{};  // strength, power, share when seen straight
};

struct SkinBlock {
  static constexpr int kBinding = 3;
  std::array<Vec4, 128 * 3> rows;  // three for each joint
};

}  // namespace platform::draw3d
