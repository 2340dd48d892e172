// ad3_format.h
// What reader and writer of ".ad3" files share. All numbers are little-endian, a text is its length
// in one byte and then UTF-8.
//
//   header   "AD3" 1, u16 flags, u16 chunks, u32 length and u32 CRC-32 of the unpacked body
//   chunk    4 letters, u32 length, content; unknown ones are skipped
#pragma once

#include <array>
#include <cstdint>
#include <string_view>

#include "platform/draw3d/scene/space.h"

namespace platform::draw3d::ad3 {

inline constexpr std::array<std::uint8_t, 4> kMark = {'A', 'D', '3', 1};
inline constexpr std::size_t kLongestBody = 64 << 20;
inline constexpr std::uint16_t kPackedFlag = 1;

// Each chunk begins with a name.
inline constexpr std::string_view kMesh = "MESH", kSkeleton = "SKEL", kClip = "CLIP";

inline constexpr std::uint8_t kNoParent = 255;
inline constexpr std::uint8_t kFramesPerSecond = 30;
inline constexpr std::uint8_t kLoops = 1;                              // flags of a clip
inline constexpr std::uint8_t kRotationMoves = 1, kPositionMoves = 2;  // flags of a joint's track

// Numbers of a known range in 16 bits: shares of a box, and parts of unit vectors.
inline constexpr float kWholeShare = 65535, kWholeUnit = 32767;

}  // namespace platform::draw3d::ad3
