// performance_tier.h
// How much the device can do: decides over effects and the size of textures.
#pragma once

#include <string_view>

namespace device {

inline constexpr int DEVICE_HIGH = 2, DEVICE_NOMAL = 1, DEVICE_LOW = 0, DEVICE_NONSUPPORT = -1;

// By its memory in megabytes.
int TierOfAndroid(double totalMemory);
// Desktops are fast, but for those without a graphics card: then a fight's picture with all its
// shadows keeps eight cores busy.
int TierOfDesktop(bool drawsOnProcessor, unsigned cores);
// Of the 3D view in fights and films, where the processor draws them: on a large window they would
// be a row of stills.
int MostPixelsOfPlay(int tier);
// By the model, such as "iPhone5,2"; normal when it is none of the known families.
int TierOfIos(std::string_view platformName);

}  // namespace device
