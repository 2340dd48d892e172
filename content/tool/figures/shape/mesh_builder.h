// mesh_builder.h
// Turns the rings of a figure into triangles.
#pragma once
#include "content/tool/figures/shape/figure.h"
#include "content/tool/figures/shape/model.h"

namespace content::figures {

// The texture must have been painted: its patches have their places.
Mesh BuildMesh(const Figure& figure, glm::vec2 textureSize);

}  // namespace content::figures
