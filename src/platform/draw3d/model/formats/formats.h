// formats.h
// Readers of the model files that other programs write; the game's own are read by ad3.h. All throw
// base::DataError with place and reason.
#pragma once

#include <span>

#include "platform/draw3d/model/model.h"

namespace platform::draw3d {

// Version 2: meshes, skeletons and clips.
Model ReadAwd(std::span<const std::uint8_t> bytes);
// Rigid meshes.
Model Read3ds(std::span<const std::uint8_t> bytes);
// Version 10: meshes that share one skeleton, without clips.
Model ReadMd5Mesh(std::span<const std::uint8_t> bytes);

}  // namespace platform::draw3d
