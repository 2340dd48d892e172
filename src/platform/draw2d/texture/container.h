// container.h
// Files that hold one texture several times, packed for different graphics cards, perhaps with
// smaller copies of it. The first size counts; a cube's six faces come side by side.
#pragma once

#include "platform/draw2d/texture/picture.h"

namespace platform::draw2d {

bool IsContainer(std::span<const std::uint8_t> bytes);
PictureSize SizeOfContainer(std::span<const std::uint8_t> bytes);  // 0 x 0 when it is damaged
Picture DecodeContainer(std::span<const std::uint8_t> bytes);

}  // namespace platform::draw2d
