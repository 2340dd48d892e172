// look.h
// How a material is told to the shaders.
#pragma once

#include "platform/draw3d/material/material.h"
#include "platform/draw3d/render/programs/blocks.h"

namespace platform::draw3d {

// Forms of the surface program, each with all that those before it can do. A piece is drawn with
// the first that does.
enum class Finish : std::uint8_t {
  Plain,
  Lit,  // evenly, by one light from afar
  Shadowed,
  Shiny,    // light by the pixel: highlights, steps
  Changed,  // two colour methods
  Full,     // all lights and colour methods, mirrored surroundings, normal maps
};
inline constexpr int kFinishes = 6;

// `shadowLight`: whose shadow map there is in this picture, or null.
Finish FinishOf(const Material& material, const Light* shadowLight);
// Its texture has arrived, or it has a colour, and it has not faded away. `alpha` is the mesh's.
bool CanShow(const Material& material, float alpha);
bool IsBlended(const Material& material, float alpha);
// They may be drawn in one call; their alpha may differ.
bool LookAlike(const Material& a, const Material& b);

// Everything but the model's place and joints.
void Describe(const Material& material, float alpha, const Light* shadowLight, PieceBlock& block);

// The environment maps among the colour methods that are drawn.
using Mirrors = std::array<const EnvironmentMap*, 2>;
Mirrors MirrorsOf(const Material& material);
// Returns the number of changes.
int Describe(const Material& material, ChangesBlock& block);

}  // namespace platform::draw3d
