// filters.h
// The filters that a "filter3d" may lay over the scene.
#pragma once

#include <string_view>

namespace writing {

inline constexpr std::string_view kFilters[] = {"BloomFilter3D",       "HueSaturationFilter3D",
                                                "RadialBlurFilter3D",  "GodRaysFilter3D",
                                                "ColorMatrixFilter3D", "TiltShiftFilter3D"};

}  // namespace writing
