// ad3.h
// The game's own model files: reader and writer side by side. ".ad3" holds meshes with their
// skeletons and clips, ".ad3anim" only clips.
#pragma once

#include <span>

#include "platform/draw3d/model/model.h"

namespace platform::draw3d {

bool IsAd3(std::span<const std::uint8_t> bytes);

// Throws base::DataError with place and reason: "ad3: MESH 'body': index 812 of 700 vertices".
Model ReadAd3(std::span<const std::uint8_t> bytes);

// Positions, turns and texture coordinates are stored in 16 bits each. Throws std::logic_error when
// the model does not fit the format.
enum class Packed : bool { No, Yes };
std::vector<std::uint8_t> WriteAd3(const Model& model, Packed packed = Packed::Yes);

}  // namespace platform::draw3d
