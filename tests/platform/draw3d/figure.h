// figure.h
// A model made for tests: a column of boxes on a chain of joints. Joint 0 is the root on the
// ground, each other one stands 10 units above the one below it. The clip "bend" loops and turns
// joint 1 about z by 3 degrees a frame; "fall" does not loop and lifts the root by 1 unit a frame.
#pragma once

#include "platform/draw3d/model/model.h"
#include "platform/draw3d/shape/primitives.h"

namespace platform::draw3d {

struct FigureSize {
  int joints = 5;
  int boxes = 5;
  int frames = 10;
};

inline Ref<Clip> MakeClip(const std::string& name, const FigureSize& size, bool looping) {
  std::vector<Clip::Track> tracks;
  for (int i = 0; i < size.joints; ++i) {
    tracks.push_back({{Quat(1, 0, 0, 0)}, {Vec3(0, i == 0 ? 0 : 10, 0)}});
  }
  auto& turns = tracks[1].rotations;
  auto& places = tracks[0].positions;
  if (looping) {
    turns.clear();
    for (int i = 0; i < size.frames; ++i) turns.push_back(TurnOf({0, 0, 3.0f * float(i)}));
  } else {
    places.clear();
    for (int i = 0; i < size.frames; ++i) places.push_back({0, i, 0});
  }
  return base::MakeRef<Clip>(name, size.frames, looping, std::move(tracks));
}

inline Model MakeFigure(const FigureSize& size = {}) {
  Shape shape;
  shape.jointsPerVertex = 2;
  for (int i = 0; i < size.boxes; ++i) {
    const int joint = i % size.joints;
    const Shape box = Box(4, 10, 4);
    const auto first = static_cast<std::uint16_t>(shape.vertices.size());
    for (Vertex vertex : box.vertices) {
      vertex.position.y += 10.0f * float(joint);
      vertex.joints = {std::uint8_t(joint), std::uint8_t(joint ? joint - 1 : 0)};
      vertex.weights = {200, 55};
      shape.vertices.push_back(vertex);
    }
    for (const std::uint16_t index : box.indices) shape.indices.push_back(first + index);
  }
  const auto half = static_cast<std::uint32_t>(shape.indices.size() / 6 * 3);
  shape.subMeshes = {{"lower", 0, half},
                     {"upper", half, static_cast<std::uint32_t>(shape.indices.size()) - half}};

  std::vector<Joint> joints;
  for (int i = 0; i < size.joints; ++i) {
    joints.push_back({"joint" + std::to_string(i), i - 1, {Vec3(0, i == 0 ? 0 : 10, 0)}});
  }
  Model model;
  model.parts.push_back({"body",
                         base::MakeRef<Geometry>(std::move(shape)),
                         base::MakeRef<Skeleton>("figure", std::move(joints)),
                         {MakeClip("bend", size, true), MakeClip("fall", size, false)}});
  return model;
}

}  // namespace platform::draw3d
