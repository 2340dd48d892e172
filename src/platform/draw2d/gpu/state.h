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
  // Write tests too; Hidden draws only what something else hides.
  enum class Depth : std::uint8_t { Off, Read, Write, Hidden };
  enum class Cull : std::uint8_t { None, Back, Front };
  // Marks pixels with `value` in the bits of `mask`; without a mask it is off.
  struct Stencil {
    std::uint8_t value = 0, mask = 0;
    bool avoid = false;  // draws only where that mark is not
    bool write = false;  // leaves the mark where it draws
  };

  Blend blend = Blend::None;
  Depth depth = Depth::Off;
  Cull cull = Cull::None;
  bool clockwise = false;  // so front faces turn; else counter-clockwise
  Stencil stencil;
  bool colour = true;      // is written
  bool alpha = true;       // is written with the colour; the picture itself stays opaque without
  bool depthEqual = true;  // what is as near as what is there passes

  void Apply() const;
};

// Of what is bound, in 0..1. Depth and stencil of the target.
void ClearColour(float red, float green, float blue, float alpha);
void ClearDepth();

}  // namespace platform::draw2d::gpu
