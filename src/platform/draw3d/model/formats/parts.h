// parts.h
// Makes parts of a model from what foreign files say: any number of joints a vertex, no normals.
#pragma once

#include "platform/draw3d/model/model.h"

namespace platform::draw3d {

// How strongly a joint pulls a vertex. Any unit: only their shares count.
struct Pull {
  std::size_t joint = 0;
  float weight = 0;
};
// Keeps the four strongest.
void Bind(Vertex& vertex, std::vector<Pull> pulls);

// Throws base::DataError unless the shape takes so many vertices more.
void CheckRoom(const Shape& shape, std::size_t vertices);

// Normals of the vertices from `first` on, by the triangles that share them.
void AddNormals(Shape& shape, std::size_t first = 0);

// Without a skeleton the part is rigid, whatever its vertices say. Throws base::DataError when
// shape and skeleton don't fit each other or the game.
ModelPart MakePart(std::string name, Shape shape, Ref<Skeleton> skeleton = {});

}  // namespace platform::draw3d
