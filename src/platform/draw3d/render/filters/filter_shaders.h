// filter_shaders.h
// The sources of the post filters. Their corners are those of the overlay.
#pragma once

namespace platform::draw3d::shaders {

// Four by four pixels become one; what is darker than a threshold becomes black.
extern const char* const kShrink;
// The sum of samples along a way from each pixel.
extern const char* const kSmear;
// The sharp picture, with SOFT the soft one too, with GAMMA a power over both.
extern const char* const kCompose;

}  // namespace platform::draw3d::shaders
