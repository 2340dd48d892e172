// state.h
// The fixed part of drawing. A renderer sets all of it and assumes nothing.
//
//   State{.blend = State::Blend::Alpha, .depth = State::Depth::Read}.Apply();
#pragma once

#include <cstdint>

namespace platform::draw2d::gpu {

struct State {
  // Colours are multiplied by alpha already.
  enum class Blend : std::uint8_t {
    None,
    Alpha,
    Add,
    Multiply,  // source * target
    Screen,
    Erase,
  };
  enum class Depth : std::uint8_t { Off, Read, Write };  // write: tests too
  enum class Cull : std::uint8_t { None, Back, Front };

  Blend blend = Blend::None;
  Depth depth = Depth::Off;
  Cull cull = Cull::None;  // front faces turn counter-clockwise
  bool colour = true;      // is written
  bool depthEqual = true;  // what is as near as what is there passes

  void Apply() const;
};

// Of what is bound, in 0..1. Depth and stencil of the target.
void ClearColour(float red, float green, float blue, float alpha);
void ClearDepth();

}  // namespace platform::draw2d::gpu
