// wardrobe.h
// How many outfits a hero may have: his screen shows no more, and no table may give him more.
#pragma once

namespace protocol {

inline constexpr int kOutfits = 4;

}  // namespace protocol
